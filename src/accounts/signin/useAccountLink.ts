import type {NativeStackNavigationProp} from '@react-navigation/native-stack'
import {useState} from 'react'
import {saveLastLoginMessage} from '#/accounts/session/lastLogin'
import {onLinkAccountHandler} from '#/accounts/session/linking'
import {LinkStatus, type ThirdPartyName, useLoadingScreenText} from '#/accounts/session/onboardingTexts'
import {signOut} from '#/accounts/session/signOut'
import {useNavigateToNextScreen} from '#/accounts/session/useNavigateToNextScreen'
import {SCREEN_3P_ACCOUNT_LINK_SUCCESS, SCREEN_3P_RETURN_TO_LOGIN, type ScreenParams} from '#/data/screens'
import {useAppDispatch} from '#/data/store/hooks'

type AccountLink = {
  navigation: Pick<NativeStackNavigationProp<ScreenParams>, 'navigate' | 'replace'>
  provider: ThirdPartyName
  identityToken: string
}

/** Links a provider to the account that the user has just signed in to with a password. `failure` has the props of a `ThirdPartyError`. */
export function useAccountLink({navigation, provider, identityToken}: AccountLink) {
  const dispatch = useAppDispatch()
  const texts = useLoadingScreenText(provider)
  const {navigateToNextScreen} = useNavigateToNextScreen()
  const [failure, setFailure] = useState<{alreadyExists: boolean}>()

  const link = async (onLinked?: () => void) => {
    const outcome = await dispatch(onLinkAccountHandler({identityToken, linkedProvider: provider}))
    if (outcome && 'linkedProvider' in outcome) {
      // Otherwise this session would stay signed in behind the sign-in options.
      await signOut(dispatch)
      return navigation.replace(SCREEN_3P_RETURN_TO_LOGIN, {currentLinkedProvider: outcome.linkedProvider})
    }
    if (!outcome || outcome.status === LinkStatus.ALREADY_LINKED_TO_OTHER) return setFailure({alreadyExists: outcome !== null})
    await saveLastLoginMessage({thirdPartyNameParam: provider})
    onLinked?.()
    navigation.navigate(SCREEN_3P_ACCOUNT_LINK_SUCCESS, {provider})
  }
  return {link, failure: failure && {...failure, texts, onReturnCallback: navigateToNextScreen}}
}
