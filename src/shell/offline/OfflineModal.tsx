import {useEffect, useRef, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {checkPing} from '#/core/connectivity'
import {logAndSetSessionProperty, OFFLINE_MODAL_SESSION_PROPERTIES} from '#/core/logger/logger'
import {OFFLINE_MODAL_KEY} from '#/core/names/modalKeys'
import {removeModal} from '#/data/modal/modal'
import {TAB_LIBRARY, TAB_LIBRARY_DOWNLOADS, TAB_LIBRARY_LIBRARY} from '#/data/screens'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {setForcedOffline, setIsConnectedAndInternetReachable} from '#/data/store/slices/netInfo'
import {useFocusWhenShown} from '#/design/accessibility/useFocusWhenShown'
import {ButtonFilled} from '#/design/ButtonFilled'
import {dialogCard} from '#/design/DialogModal'
import {LineDrawing} from '#/design/icons/Drawing'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import type {TextStyleName} from '#/design/tokens/textStyles'
import {openInTabs} from '#/navigation/goTo'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {network} from '#/platform/network/network'
import {Circle, Path, type SvgProps} from '#/platform/svg/svg'

const RETRY_LOCK_MS = 2000

type OfflineModalProps = {
  text?: string
  /** An empty text hides the body. */
  bodyText?: string
  buttonText?: string
  secondButtonText?: string
  textStyle?: TextStyleName
  bodyTextStyle?: TextStyleName
  /** Runs once the network is back. */
  retryAction?: () => void
}

export function OfflineModal({
  text = "You're offline.",
  bodyText = 'It looks like your network is disconnected or very slow. You can listen to shows you’ve previously downloaded.',
  buttonText = 'Go to your downloads',
  secondButtonText = 'Retry',
  textStyle = 'modalHeader28',
  bodyTextStyle = 'body16',
  retryAction,
}: OfflineModalProps) {
  const dispatch = useAppDispatch()
  const navigation = useBrimolaNavigation()
  const pingCheck = useAppSelector(state => state.config.ping_check)
  const isConnected = useAppSelector(state => state.netInfo.networkType !== 'none')
  const card = useFocusWhenShown()
  const [isRetrying, setIsRetrying] = useState(false)
  const [isLocked, setIsLocked] = useState(false)
  const lockTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
      clearTimeout(lockTimer.current)
    }
  }, [])

  const onGoToDownloads = () => {
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.GO_TO_DOWNLOADS)
    dispatch(removeModal(OFFLINE_MODAL_KEY))
    openInTabs(navigation, {
      screen: TAB_LIBRARY,
      params: {screen: TAB_LIBRARY_LIBRARY, params: {screen: TAB_LIBRARY_DOWNLOADS, params: {animationEnabled: false}}, pop: true},
    })
  }

  const onRetry = () => {
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.RETRY)
    setIsRetrying(true)
    setIsLocked(true)
    lockTimer.current = setTimeout(() => setIsLocked(false), RETRY_LOCK_MS)
    void checkPing({...pingCheck, onSuccess, onFailure})
  }

  const onFailure = () => {
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.RETRY_FAIL)
    setIsRetrying(false)
  }

  const onSuccess = () => {
    const wasOpen = isOpen.current
    logAndSetSessionProperty(OFFLINE_MODAL_SESSION_PROPERTIES.RETRY_SUCCESS)
    setIsRetrying(false)
    clearTimeout(lockTimer.current)
    setIsLocked(false)
    dispatch(removeModal(OFFLINE_MODAL_KEY))
    dispatch(setForcedOffline(false))
    dispatch(setIsConnectedAndInternetReachable({isConnectedAndInternetReachable: true}))
    // If this was wrong, the next report corrects it. A phone that reports no connection at all would only repeat that, so it isn't asked.
    if (isConnected) network.refresh()
    // Skip it if the user has gone to the downloads meanwhile, or if `useNetwork` has noticed the network first.
    if (wasOpen) retryAction?.()
  }

  return (
    <View ref={card} tabIndex={-1} role="dialog" aria-modal aria-label={text} style={styles.card}>
      <ScrollView style={styles.scroll} contentContainerStyle={styles.texts}>
        <NoConnection />
        <Text textStyle={textStyle} testID="offline-title" style={styles.title}>
          {text}
        </Text>
        {bodyText ? (
          <Text textStyle={bodyTextStyle} testID="offline-text" style={styles.body}>
            {bodyText}
          </Text>
        ) : null}
      </ScrollView>
      <ButtonFilled title={buttonText} accessible accessibilityLabel={buttonText} testID="go-to-downloads" onPress={onGoToDownloads} style={styles.button} />
      <ButtonFilled
        title={secondButtonText}
        accessible
        accessibilityLabel={secondButtonText}
        testID="offline-retry"
        onPress={onRetry}
        disabled={isRetrying || isLocked}
        renderLeftIcon={() => <Retry />}
        iconStyle={styles.icon}
        style={[styles.button, styles.outlined, (isRetrying || isLocked) && styles.disabled]}
      />
    </View>
  )
}

/** A crossed-out Wi-Fi symbol in a circle. */
const NoConnection = (drawing: SvgProps) => (
  <LineDrawing viewBox="0 0 44 44" width={44} height={44} stroke="#2A2A29" strokeWidth={2.5} {...drawing}>
    <Circle cx={22} cy={22} r={18} />
    <Path d="M12.5 19.5a13.5 13.5 0 0 1 19 0M16.3 23.9a8 8 0 0 1 11.4 0" />
    <Path d="M22 29.5v.01" strokeWidth={4} />
    <Path d="M9.5 9.5l25 25" />
  </LineDrawing>
)

const Retry = (drawing: SvgProps) => (
  <LineDrawing viewBox="0 0 16 16" width={16} height={16} stroke="#000" strokeWidth={1.6} {...drawing}>
    <Path d="M13.5 8a5.5 5.5 0 1 1-1.7-4" />
    <Path d="M12.3 1.2V4.4H9.1" />
  </LineDrawing>
)

const styles = StyleSheet.create({
  card: {...dialogCard, alignSelf: 'center', alignItems: 'center', gap: 16, paddingVertical: 24, paddingHorizontal: 12},
  // Long text scrolls, so that the buttons stay visible.
  scroll: {flexGrow: 0, alignSelf: 'stretch'},
  texts: {alignItems: 'center', gap: 16},
  title: {color: colors.ModalDarkText, textAlign: 'center'},
  body: {color: colors.PrimaryBackground, textAlign: 'center', paddingHorizontal: 12},
  button: {width: 300, maxWidth: '100%'},
  icon: {marginRight: 8},
  outlined: {backgroundColor: 'transparent', borderWidth: 1, borderColor: colors.Black},
  disabled: {opacity: 0.2},
})
