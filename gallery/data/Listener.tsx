import {type FormEvent, useEffect, useState} from 'react'
import {fetchCustomer, subscribeToCustomer} from '#/data/api/customer'
import {getFederatedIdentities, linkAccount} from '#/data/api/identity'
import type {Customer} from '#/data/content/records'
import {getUserIdSilently, loadCurrentUser} from '#/data/session/currentUser'
import {forgetListener} from '#/data/session/forgetListener'
import {fetchCurrentUserAndUpdateCache} from '#/data/session/freshUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {CUSTOMER_SET_CUSTOMER} from '#/data/store/slices/customer'
import {monitoring} from '#/platform/monitoring/monitoring'
import {userPool} from '#/platform/userPool/userPool'
import {Button, Facts} from './Facts'

const field = (event: FormEvent<HTMLFormElement>, name: string) => String(new FormData(event.currentTarget).get(name))

/** Signs in and out, and follows the listener's record. */
export function Listener() {
  const dispatch = useAppDispatch()
  const customer = useAppSelector(state => state.customer.customer)
  const [user, setUser] = useState<string>()
  const [outcome, setOutcome] = useState('')

  useEffect(() => void loadCurrentUser().then(() => setUser(getUserIdSilently())), [])

  useEffect(() => {
    if (!user) return
    const keep = (record: Customer) => dispatch({type: CUSTOMER_SET_CUSTOMER, payload: {customer: record}})
    void fetchCustomer({user}).then(keep)
    const subscription = subscribeToCustomer({user, handleUpdate: keep})
    return () => subscription.unsubscribe()
  }, [user, dispatch])

  async function signIn(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    try {
      await userPool.signIn(field(event, 'address'), field(event, 'password'))
      const signedIn = await dispatch(fetchCurrentUserAndUpdateCache())
      monitoring.setUserIdentifier(signedIn?.username ?? null)
      setUser(signedIn?.username)
      setOutcome('')
    } catch (failure) {
      setOutcome((failure as {code?: string}).code ?? String(failure))
    }
  }

  async function signOut() {
    await dispatch(forgetListener(userPool.signOut))
    setUser(undefined)
  }

  async function link(event: FormEvent<HTMLFormElement>) {
    event.preventDefault()
    const {data} = await linkAccount({provider: 'Google', federatedToken: field(event, 'identity')})
    const identities = await getFederatedIdentities()
    setOutcome(`${data.linkFederatedIdentity?.status}, identities: ${identities?.length}`)
  }

  return (
    <Facts title="Listener" facts={{user: user ?? 'nobody', tier: customer.entitlement ?? 'unknown', outcome}}>
      {user ? (
        <form key="link" onSubmit={link}>
          <input name="identity" aria-label="Google token" />
          <input type="submit" value="Link" />
          <Button name="Sign out" onPress={signOut} />
        </form>
      ) : (
        <form key="signIn" onSubmit={signIn}>
          <input name="address" aria-label="E-mail" autoComplete="username" />
          <input name="password" aria-label="Password" type="password" autoComplete="current-password" />
          <input type="submit" value="Sign in" />
        </form>
      )}
    </Facts>
  )
}
