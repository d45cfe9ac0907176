import {useEffect} from 'react'
import {StatusBar} from 'react-native'
import {ConsentManager} from '#/core/consent/ConsentManager'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {ScreenManager} from '#/shell/tracking/ScreenManager'
import {AppWithMountLog} from './AppContainer'
import {AuthLoadingScreen} from './AuthLoadingScreen'
import {PostSplashStartupManager} from './PostSplashStartupManager'
import {splashStartup} from './splash'

export function SplashStartupManager() {
  const dispatch = useAppDispatch()
  const isSplashComplete = useAppSelector(state => state.startup.isSplashComplete)

  useEffect(() => {
    if (!isSplashComplete) void dispatch(splashStartup())
  }, [dispatch, isSplashComplete])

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
