import {type ComponentProps, useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {LinkStatus, type ThirdPartyName, useLoadingScreenText, useSettingsLinkText} from '#/accounts/session/onboardingTexts'
import {ThirdPartyError} from '#/catalogue/ThirdPartyError'
import {ENV_NAME} from '#/core/env'
import {error, trace} from '#/core/logger/logger'
import {LINK_ERROR_MODAL_KEY, LINK_MODAL_KEY, UNLINK_MODAL_KEY} from '#/core/names/modalKeys'
import {openUrl} from '#/core/openUrl'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import type {FederatedIdentity} from '#/data/content/records'
import {removeModal, setModal} from '#/data/modal/modal'
import {SCREEN_SETTINGS_MY_ACCOUNT} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {ToastContext} from '#/design/toasts/contexts'
import {LinkDialog} from './LinkDialog'
import {hasPassword, link, unlink} from './linkActions'
import {showOutcome} from './outcome'

type LinkSwitch = {provider: ThirdPartyName; identity?: FederatedIdentity}

/** A switch that asks for confirmation before it links or unlinks, and then shows the server's state. */
export function useLinkSwitch({provider, identity}: LinkSwitch) {
  const dispatch = useAppDispatch()
  const texts = useSettingsLinkText(provider)
  const errorTexts = useLoadingScreenText(provider)
  const {showToastNotification} = useContext(ToastContext)
  const passwordPage = useAppSelector(state => (state.config.forgot_password_urls as Record<string, string> | undefined)?.[ENV_NAME])
  /** The value the user chose, shown while the dialog is open. */
  const [pendingValue, setPendingValue] = useState<boolean>()
  const [isBusy, setIsBusy] = useState(false)

  const report = (feature: string) => trackEvent(EVENTS.LOGIN_OPTION_SELECTED, {screen_name: SCREEN_SETTINGS_MY_ACCOUNT, feature, login_method: provider})
  const fail = (step: string, key: string) => {
    error(step, {provider})
    showToastNotification({text: 'Something went wrong.', type: 'error', key})
  }

  const showDialog = (key: string, dialog: Pick<ComponentProps<typeof LinkDialog>, 'header' | 'body' | 'confirm' | 'onConfirm'>) => {
    const close = () => dispatch(removeModal(key))
    const onCancel = () => {
      trace(key === LINK_MODAL_KEY ? 'Link cancelled' : 'Unlink cancelled')
      setPendingValue(undefined)
    }
    const onConfirm = () => {
      setPendingValue(undefined)
      dialog.onConfirm()
    }
    dispatch(setModal(key, {renderChild: () => <LinkDialog {...dialog} onConfirm={onConfirm} onCancel={onCancel} close={close} />}))
  }

  /** `attempt` returns the provider that was linked, if any. */
  const runAttempt = async (attempt: () => Promise<ThirdPartyName | undefined>) => {
    setIsBusy(true)
    await showOutcome(await attempt())
    setIsBusy(false)
  }

  const showLinkedToOther = () => {
    const close = () => dispatch(removeModal(LINK_ERROR_MODAL_KEY))
    const render = () => (
      <View style={StyleSheet.absoluteFill}>
        <ThirdPartyError texts={errorTexts} alreadyExists onReturnCallback={close} />
      </View>
    )
    dispatch(setModal(LINK_ERROR_MODAL_KEY, {render}))
  }

  const confirmLink = () =>
    runAttempt(async () => {
      trace('Link confirmed pressed')
      const outcome = await dispatch(link(provider))
      if (outcome === null) fail('onLinkConfirm', '3p-linking')
      if (!outcome || !('status' in outcome)) return undefined
      if (outcome.status === LinkStatus.ALREADY_LINKED_TO_OTHER) showLinkedToOther()
      if (outcome.status !== LinkStatus.LINKED) return undefined
      report('3p linking')
      return provider
    })

  const confirmUnlink = (id: string) =>
    runAttempt(async () => {
      trace('Unlink confirmed')
      if (await unlink(id)) trace(`Unlink Successful on ${provider}`)
      else fail('onUnlinkConfirm', '3p-unlinking')
      report('3p unlinking')
      return undefined
    })

  const askToUnlink = async (id: string) => {
    setIsBusy(true)
    const isSafe = await hasPassword()
    setIsBusy(false)
    if (isSafe === null) {
      setPendingValue(undefined)
      return fail('hasPassword', '3p-unlinking')
    }
    const header = texts.unlinkConfirmModalHeaderMessage
    if (isSafe) {
      return showDialog(UNLINK_MODAL_KEY, {
        header,
        body: texts.unlinkConfirmModalBodyMessage,
        confirm: 'Unlink Account',
        onConfirm: () => void confirmUnlink(id),
      })
    }
    const body = `Your ${provider} account is your only way to log in. Set a password first, then you can unlink it.`
    showDialog(UNLINK_MODAL_KEY, {header, body, confirm: 'Set a Password', onConfirm: () => openUrl(passwordPage)})
  }

  const toggle = (isOn: boolean) => {
    trace(`${provider} toggled on to ${isOn}`)
    setPendingValue(isOn)
    if (identity) return void askToUnlink(identity.id)
    const {confirmModalHeaderMessage: header, confirmModalBodyMessage: body} = texts
    showDialog(LINK_MODAL_KEY, {header, body, confirm: 'Link Account', onConfirm: () => void confirmLink()})
  }

  return {isOn: pendingValue ?? (identity !== undefined && !isBusy), isBusy, toggle}
}
