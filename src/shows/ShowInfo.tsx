import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {deviceInfo} from '#/core/deviceInfo'
import {isAutomation} from '#/core/env'
import {openUrl} from '#/core/openUrl'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {getAvatarImage} from '#/data/content/artwork'
import {formatDescription} from '#/data/content/displayTexts'
import type {Host, Series} from '#/data/content/records'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {ToolbarExit} from '#/design/icons/app/Exit'
import {LineDrawing} from '#/design/icons/Drawing'
import {HTML} from '#/design/primitives/HTML'
import {Image} from '#/design/primitives/Image'
import {ScreenModal} from '#/design/ScreenModal'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {HeaderIcons} from '#/design/widgets/HeaderIcons'
import {useModalHeaderMargin} from '#/design/widgets/headerMargin'
import {StatusBarOpacityScrollView} from '#/design/widgets/StatusBarOpacityScrollView'
import {Circle, Path, Rect} from '#/platform/svg/svg'
import {getEpisodesCount, getSeasonsCount} from './counts'

const SCREEN_NAME = 'Show-Info'

/** The description of the show and its hosts. */
export function ShowInfo({series, onClose}: {series?: Series | null; onClose: () => void}) {
  const isEntitled = useIsEntitled()
  const marginTop = useModalHeaderMargin()
  const {bottom} = useSafeAreaInsets()
  if (!series) return null
  const [descriptionLines, bioLines] = deviceInfo.isLargePhoneHeight ? [10, 4] : [5, 3]
  const showFacts = {screen_name: SCREEN_NAME, series_title: series.title, show_types: series.genreKeywords}
  const readMoreAnalyticsCallback = (host?: Host) => () =>
    trackEvent(host ? EVENTS.SHOW_INFO_HOST_READ_MORE : EVENTS.SHOW_INFO_SERIES_READ_MORE, {...showFacts, host_name: host?.name})

  return (
    <ScreenModal onRequestClose={onClose} aria-label="About the Series">
      <StatusBarOpacityScrollView style={styles.sheet} contentContainerStyle={{paddingBottom: 40 + bottom}}>
        <HeaderIcons
          leftIcons={[{IconComponent: ToolbarExit, onPress: onClose, accessibilityLabel: 'Hide the Description Page'}]}
          containerStyle={[styles.toolbar, {marginTop}]}
        />
        <View style={styles.block} testID="show-info">
          <DotSeparatedText elementOne={getSeasonsCount(series)} elementTwo={getEpisodesCount(series)} />
          <Text textStyle="heading28" style={styles.centered} accessibilityRole={AccessibilityRole.HEADER} decodeXmlEntities testID="info-show-title">
            {series.title}
          </Text>
          <HTML
            html={formatDescription(series.description, series.descriptionPlus, isEntitled)}
            textStyle="body14"
            truncateProps={{...paragraph, truncateLines: descriptionLines}}
            callback={readMoreAnalyticsCallback()}
            forceParagraphBreaks
          />
          {series.hosts?.items?.map(
            ({host}) =>
              host && (
                <View key={host.id} style={styles.host}>
                  <Image source={getAvatarImage(host.portrait)} local={!host.portrait?.[0]?.url} style={styles.portrait} />
                  <Text textStyle="heading14" style={styles.centered}>{`Our Host: ${host.name ?? ''}`}</Text>
                  <SocialLinks host={host} showFacts={showFacts} />
                  <HTML html={host.bio} textStyle="body14" truncateProps={{...paragraph, truncateLines: bioLines}} callback={readMoreAnalyticsCallback(host)} />
                </View>
              ),
          )}
        </View>
      </StatusBarOpacityScrollView>
    </ScreenModal>
  )
}

function SocialLinks({host, showFacts}: {host: Host; showFacts: object}) {
  const onPressIcon = (platform?: string | null, url?: string | null) => {
    trackEvent(EVENTS.SHOW_INFO_HOST_SOCIAL_PLATFORM, {...showFacts, host_name: host.name, host_social_platform: platform})
    openUrl(url)
  }
  return (
    <View style={styles.links}>
      {host.socialLinks?.map(({platform, url}) => {
        const Icon = platform && icons[platform]
        return (
          <TouchableOpacity
            key={`${platform} ${url}`}
            onPress={() => onPressIcon(platform, url)}
            style={styles.link}
            hitSlop={SLOP}
            accessible={!isAutomation}
            accessibilityRole={AccessibilityRole.BUTTON}
            accessibilityLabel={platform ?? ''}
          >
            {Icon && <Icon />}
          </TouchableOpacity>
        )
      })}
    </View>
  )
}

const OUTLINE = '#E7F0F0'

const Facebook = () => (
  <LineDrawing stroke={OUTLINE}>
    <Path d="M14 21.5v-7.7h2.9l.5-3.5H14V8.4c0-1.1.5-1.9 2-1.9h1.6V3.2A17 17 0 0 0 15.2 3c-2.7 0-4.6 1.7-4.6 4.6v2.7H7.5v3.5h3.1v7.7z" />
  </LineDrawing>
)

const Twitter = () => (
  <LineDrawing stroke={OUTLINE}>
    <Path d="M21.5 6.2a8 8 0 0 1-2.2.6 3.9 3.9 0 0 0 1.7-2.2 8 8 0 0 1-2.5 1A3.9 3.9 0 0 0 11.9 9.1 11.1 11.1 0 0 1 3.8 5a3.9 3.9 0 0 0 1.2 5.2 3.9 3.9 0 0 1-1.8-.500c0 1.9 1.3 3.5 3.1 3.900a4 4 0 0 1-1.7.1 3.9 3.9 0 0 0 3.6 2.7 7.9 7.9 0 0 1-5.7 1.6 11.1 11.1 0 0 0 17.1-9.9 8 8 0 0 0 1.9-1.900z" />
  </LineDrawing>
)

const Instagram = () => (
  <LineDrawing stroke="#FFFFFF">
    <Rect x={3} y={3} width={18} height={18} rx={5} />
    <Circle cx={12} cy={12} r={4.25} />
    <Circle cx={17} cy={7} r={1} fill="#FFFFFF" stroke="none" />
  </LineDrawing>
)

const icons = {facebook: Facebook, twitter: Twitter, instagram: Instagram}

const SLOP = {top: 8, bottom: 8, left: 8, right: 8}

const styles = StyleSheet.create({
  sheet: {flex: 1, backgroundColor: colors.SecondaryBackground},
  toolbar: {marginBottom: 16},
  block: {alignItems: 'center', gap: 12, paddingHorizontal: 20},
  centered: {textAlign: 'center'},
  paragraph: {width: '100%', alignItems: 'center'},
  // Full width, so that all paragraphs are aligned in browsers.
  lines: {alignSelf: 'stretch'},
  host: {width: '100%', alignItems: 'center', gap: 12, marginTop: 20},
  portrait: {width: 50, height: 50, borderRadius: 25},
  links: {flexDirection: 'row', gap: 20},
  link: {width: 24, height: 24},
})

const paragraph = {textStyle: 'body14', style: styles.lines, containerStyle: styles.paragraph} as const
