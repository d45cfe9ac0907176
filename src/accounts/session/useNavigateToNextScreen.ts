import {useCallback, useEffect, useState} from 'react'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'

/** Finishes the sign-in: the signed-in screens appear as soon as the user's tier is known. */
export function useNavigateToNextScreen() {
  const dispatch = useAppDispatch()
  const [isRequested, setIsRequested] = useState(false)
  const isTierKnown = useAppSelector(state => 'entitlement' in state.customer.customer)
  useEffect(() => {
    if (isRequested && isTierKnown) dispatch(setShowAuthenticatedNavigationStack(true))
  }, [dispatch, isRequested, isTierKnown])
  return {navigateToNextScreen: useCallback(() => setIsRequested(true), [])}
}
