import {DarkTheme, NavigationContainer} from '@react-navigation/native'
import {type ReactNode, useEffect} from 'react'
import {StatusBar, StyleSheet, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {ENV_NAME} from '#/core/env'
import {debug} from '#/core/logger/logger'
import {useInitializeEmbrace} from '#/core/logger/spans'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {rootNavigation} from '#/navigation/rootNavigation'
import type {TracerProvider} from '#/platform/monitoring/contract'
import {NavigationTracker} from '#/platform/monitoring/NavigationTracker'
import {phone} from '#/platform/phone/phone'
import {AppWithToastNotifications} from '#/shell/navigation/RootNavigator'
import {ConsentManager} from '#/shell/startup/ConsentManager'
import {ScreenManager} from '#/shell/tracking/ScreenManager'
import {AuthLoadingScreen} from './AuthLoadingScreen'
import {PostSplashStartupManager} from './PostSplashStartupManager'

export function SplashStartupManager() {
  const isSplashComplete = useAppSelector(state => state.startup.isSplashComplete)
  if (!isSplashComplete) return <AuthLoadingScreen />
  return (
    <>
      <ConsentManager />
      <StatusBar barStyle="light-content" />
      <PostSplashStartupManager />
      <AppWithMountLog />
      <ScreenManager />
    </>
  )
}

// ---- The app after the splash

function AppWithMountLog() {
  useEffect(() => debug(`env ${ENV_NAME} App mounted`), [])
  return <AppContainer />
}

function AppContainer() {
  const {embraceTracerProvider, isLoadingEmbraceTracerProvider} = useInitializeEmbrace()
  const isSignedIn = useAppSelector(state => state.startup.showAuthenticatedNavigationStack)
  const isFilmOnFullScreen = useAppSelector(state => state.audioPlayer.presentationMode === 'fullscreen')
  if (isLoadingEmbraceTracerProvider) return null

  const edges = isSignedIn ? [colors.PrimaryBackground, colors.SecondaryBackground] : [colors.SecondaryBackground, colors.PrimaryBackground]
  const [top = colors.Black, bottom = colors.Black] = isFilmOnFullScreen ? [] : edges
  return (
    <PlatformSafeAreaView backgroundColorTop={top} backgroundColorBottom={bottom}>
      {/* Without a background, the bottom edge's color would fill the screen until the first screen renders. */}
      <View style={[styles.fill, {backgroundColor: isFilmOnFullScreen ? colors.Black : colors.PrimaryBackground}]}>
        {/* No `linking`: in a browser it would put route parameters, such as tokens, into the URL. */}
        <NavigationContainer ref={rootNavigation} theme={theme} documentTitle={{enabled: false}}>
          <Tracked provider={embraceTracerProvider}>
            <AppWithToastNotifications />
          </Tracked>
        </NavigationContainer>
      </View>
    </PlatformSafeAreaView>
  )
}

const tracked = {current: rootNavigation}

/** Tracks navigation if a tracer is available. */
function Tracked({provider, children}: {provider: TracerProvider | null; children: ReactNode}) {
  if (!provider) return children
  return (
    <NavigationTracker ref={tracked} tracerProvider={provider}>
      {children}
    </NavigationTracker>
  )
}

type SafeAreaProps = {backgroundColorTop: string; backgroundColorBottom: string; children: ReactNode}

/** Insets the app from the system bars on Android. */
function PlatformSafeAreaView({backgroundColorTop, backgroundColorBottom, children}: SafeAreaProps) {
  if (phone.os === 'ios') return children
  return (
    <>
      <SafeAreaView edges={['top']} style={{flex: 0, backgroundColor: backgroundColorTop}} />
      <SafeAreaView edges={['bottom']} style={[styles.fill, {backgroundColor: backgroundColorBottom}]}>
        {children}
      </SafeAreaView>
    </>
  )
}

const styles = StyleSheet.create({fill: {flex: 1}})
const theme = {...DarkTheme, colors: {...DarkTheme.colors, background: 'transparent'}}
