import {useEffect} from 'react'
import {StatusBar} from 'react-native'
import {ConsentManager} from '#/core/consent/ConsentManager'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {loadFace} from '#/design/tokens/faces'
import {CONDENSED_FONT, DEFAULT_FONT} from '#/design/tokens/fonts'
import {phone} from '#/platform/phone/phone'
import {goBackInNavigation} from '#/shell/navigation/landing'
import {prepareTree} from '#/shell/navigation/RootNavigator'
import {ScreenManager} from '#/shell/tracking/ScreenManager'
import {AppWithMountLog} from './AppContainer'
import {AuthLoadingScreen} from './AuthLoadingScreen'
import {PostSplashStartupManager} from './PostSplashStartupManager'
import {splashStartup} from './splash'

// Texts wait for their face, and nobody draws one before the start-up is over.
const FIRST_FACES = [DEFAULT_FONT.FONT_300, CONDENSED_FONT.CONDENSED_400, CONDENSED_FONT.CONDENSED_700]

export function SplashStartupManager() {
  const dispatch = useAppDispatch()
  const isSplashComplete = useAppSelector(state => state.startup.isSplashComplete)

  useEffect(() => {
    if (!isSplashComplete) void dispatch(splashStartup(prepareTree))
  }, [dispatch, isSplashComplete])

  useEffect(() => {
    for (const face of FIRST_FACES) void loadFace(face)
  }, [])

  // The first to listen is asked last.
  useEffect(() => phone.onBack(goBackInNavigation), [])

  if (!isSplashComplete) return <AuthLoadingScreen />
  return (
    <>
      <ConsentManager />
      <StatusBar barStyle="light-content" backgroundColor={colors.PrimaryBackground} />
      <PostSplashStartupManager />
      <AppWithMountLog />
      <ScreenManager />
    </>
  )
}
