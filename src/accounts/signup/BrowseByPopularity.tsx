import {usePreventRemove} from '@react-navigation/native'
import {BlurView} from 'expo-blur'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {BLUR_INTENSITY} from '#/catalogue/blur'
import {SCREEN_SIGNUP_BROWSE_BY_POPULARITY, SCREEN_SIGNUP_OPTIONAL_INFO, type ScreenProps} from '#/data/screens'
import {setShowAuthenticatedNavigationStack} from '#/data/store/actions/startup'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Header} from '#/design/form/Header'
import {screenEdges} from '#/design/form/screenEdges'
import {LargeButton} from '#/design/LargeButton'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {useBottomInset} from '#/design/useBottomInset'
import {withBackground} from '#/design/widgets/withBackground'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {phone} from '#/platform/phone/phone'
import {PopularShowsList} from './PopularShowsList'

/** Last step of the sign-up: shows that the user follows here appear on Home. */
export const BrowseByPopularity = withBackground(({navigation}: ScreenProps<typeof SCREEN_SIGNUP_BROWSE_BY_POPULARITY>) => {
  const dispatch = useAppDispatch()
  const hasDetails = useAppSelector(state => state.config.onboarding.optional_screen_display === true)
  const [canGoBack] = useState(hasDetails)
  const [barHeight, setBarHeight] = useState(0)
  const paddingBottom = useBottomInset() + 20
  useCurrentScreen(SCREEN_SIGNUP_BROWSE_BY_POPULARITY)
  usePreventRemove(!canGoBack, () => {})

  return (
    <SafeAreaView edges={screenEdges.filter(edge => edge === 'top')} style={styles.screen}>
      <ScrollView contentContainerStyle={[styles.content, {paddingBottom: barHeight + 20}]}>
        {hasDetails && <Header onPress={() => navigation.popTo(SCREEN_SIGNUP_OPTIONAL_INFO)} containerStyle={styles.back} />}
        <Text textStyle="heading28" style={styles.heading} accessibilityRole={AccessibilityRole.HEADER} testID="Pick some shows">
          Pick some shows
        </Text>
        <Text textStyle="heading22" style={[styles.heading, styles.reason]}>
          We'll personalize the app based on your selections
        </Text>
        <PopularShowsList />
      </ScrollView>
      <View style={[styles.bar, {paddingBottom}]} onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        {phone.os === 'ios' && <BlurView tint="dark" intensity={BLUR_INTENSITY} style={StyleSheet.absoluteFill} />}
        <LargeButton
          title="Done"
          onPress={() => dispatch(setShowAuthenticatedNavigationStack(true))}
          style={styles.done}
          hint="Navigate to next screen"
          testID="Done"
        />
      </View>
    </SafeAreaView>
  )
})

const isIos = phone.os === 'ios'
const styles = StyleSheet.create({
  screen: {flex: 1},
  content: {width: '100%', maxWidth: 640, alignSelf: 'center', paddingHorizontal: 20},
  back: isIos ? {} : {marginBottom: 44},
  heading: {textAlign: 'center'},
  reason: {maxWidth: '85%', alignSelf: 'center', marginTop: 8, marginBottom: 32},
  bar: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    paddingTop: 20,
    paddingHorizontal: 20,
    backgroundColor: isIos ? undefined : colors.SecondaryBackground80,
  },
  done: {width: '100%', maxWidth: 600, alignSelf: 'center'},
})
