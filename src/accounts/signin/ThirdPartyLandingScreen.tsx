import {useEffect, useState} from 'react'
import {Animated, StyleSheet, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {shallowEqual} from 'react-redux'
import {onboarding as builtIn} from '#/core/config/texts'
import {errorText, warn} from '#/core/logger/logger'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {showNotice} from '#/data/modal/notices'
import {SCREEN_AUTH_LANDING, SCREEN_AUTH_SIGNIN_OPTIONS, type ScreenProps} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {startAnimationWithTiming} from '#/design/animations'
import {ButtonFilled} from '#/design/ButtonFilled'
import {ButtonText} from '#/design/form/ButtonText'
import {screenEdges} from '#/design/form/screenEdges'
import {BrimolaLogo} from '#/design/logos/BrimolaLogo'
import {LandingGradient} from '#/design/logos/LandingGradient'
import {HTML} from '#/design/primitives/HTML'
import {Picture} from '#/design/primitives/Picture'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEEPLINK_ROUTES, getDeeplinkConfig} from '#/navigation/links/table'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {links} from '#/platform/links/links'
import {SessionEnded} from './SessionEnded'

const WELCOME = {object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON, screen_name: 'Welcome'}

export function ThirdPartyLandingScreen({navigation, route}: ScreenProps<typeof SCREEN_AUTH_LANDING>) {
  const texts = useAppSelector(state => state.config.onboarding, shallowEqual)
  const {isExploreShown, campaign} = useExplore(texts.explore_the_app_show_to_everyone ?? false)
  const hasSessionEnded = useAppSelector(state => state.startup.showTokenRefreshFailedMessage)
  useCurrentScreen(SCREEN_AUTH_LANDING)
  useDeletionNotice(route.params?.showDeleteRequestSubmittedModal ?? false)

  const start = () => {
    trackEvent(EVENTS.ITEM_SELECTED, {object_label: "Let's Go!", ...WELCOME})
    navigation.navigate(SCREEN_AUTH_SIGNIN_OPTIONS, {shouldSetLoginEmailPlaceholder: true})
  }
  const explore = () =>
    trackEvent(EVENTS.ITEM_SELECTED, {branch: campaign, feature: 'CTA', link_name: 'Explore the App', object_label: 'Learn More', ...WELCOME})

  const startTitle = texts.signin_options ?? builtIn.signin_options
  const exploreTitle = texts.explore_the_app ?? builtIn.explore_the_app
  return (
    <View style={styles.screen}>
      <ImageLoader source={texts.third_party_landing_screen_background_image} />
      <SafeAreaView edges={screenEdges} style={styles.lowerEnd}>
        <View style={styles.block}>
          <View style={styles.fade}>
            <LandingGradient />
          </View>
          <View style={styles.panel} />
          <View style={styles.logo} testID="3P-Logo" role="img" aria-label="Brimola">
            <BrimolaLogo color={colors.LogoSignIn} width={164} height={24} />
          </View>
          {hasSessionEnded && <SessionEnded />}
          <HTML html={texts.welcome_body ?? builtIn.welcome_body} textStyle="body16" />
          <Text textStyle="body14Muted" testID="3P-SubText">
            {texts.welcome_body_upsell ?? 'With Brimola+, you’ll get early access, exclusive episodes and ad-free listening.'}
          </Text>
          <ButtonFilled
            title={startTitle}
            onPress={start}
            accessible
            accessibilityLabel={startTitle}
            accessibilityHint={texts.signin_options_accessibility_hint ?? builtIn.signin_options_accessibility_hint}
            testID="Lets Go"
          />
          {isExploreShown && (
            <ButtonText
              title={exploreTitle}
              onPress={explore}
              textStyle="buttonLargeWhite"
              accessibilityLabel={exploreTitle}
              accessibilityHint={texts.explore_the_app_accessibility_hint ?? builtIn.explore_the_app_accessibility_hint}
            />
          )}
        </View>
      </SafeAreaView>
    </View>
  )
}

const FADE_MS = 400

/** A background image that fades in once it has loaded. */
function ImageLoader({source}: {source?: string}) {
  const [opacity] = useState(() => new Animated.Value(0))
  if (!source) return null
  const show = () => startAnimationWithTiming(opacity, {toValue: 1, duration: FADE_MS, useNativeDriver: true})
  return (
    <Animated.View style={[StyleSheet.absoluteFill, {opacity}]}>
      <Picture source={{uri: source}} accessibilityLabel="" contentFit="cover" style={StyleSheet.absoluteFill} onLoad={show} />
    </Animated.View>
  )
}

/** Users who came from a link can explore the app before they sign in, or everyone if so configured. */
function useExplore(isForEveryone: boolean) {
  const [link, setLink] = useState<{isShown: boolean; campaign: string | null}>({isShown: false, campaign: null})
  useEffect(() => {
    const show = (params: Awaited<ReturnType<typeof links.latestParams>>) => {
      const isOtherLink = getDeeplinkConfig(params.$deeplink_path ?? '')?.route !== DEEPLINK_ROUTES.ALEXA
      setLink({isShown: isForEveryone || (params['+clicked_branch_link'] === true && isOtherLink), campaign: params['~campaign'] ?? null})
    }
    return ifStillMounted(links.latestParams(), show, failure => warn('useExplore', {error: errorText(failure)}))
  }, [isForEveryone])
  return {isExploreShown: link.isShown, campaign: link.campaign}
}

function useDeletionNotice(isShown: boolean) {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (isShown) dispatch(showNotice('accountDeletion'))
  }, [dispatch, isShown])
}

const styles = StyleSheet.create({
  screen: {flex: 1, justifyContent: 'flex-end', backgroundColor: colors.PrimaryBackground},
  lowerEnd: {width: '100%'},
  block: {width: '100%', maxWidth: 480, alignSelf: 'center', paddingHorizontal: 20, marginBottom: 20, gap: 16},
  fade: {position: 'absolute', top: -56, left: 0, right: 0, height: 80},
  panel: {position: 'absolute', top: 24, left: 0, right: 0, bottom: -100, backgroundColor: colors.PrimaryBackground},
  logo: {width: 178, height: 24},
})
