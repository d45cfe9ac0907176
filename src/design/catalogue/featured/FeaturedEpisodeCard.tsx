import {useContext} from 'react'
import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {useCloudinaryID} from '#/core/hooks/useCloudinaryID'
import {CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH, getEpisodeImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {formatDuration, getDurationDisplay, getEpisodeMetadata} from '#/data/content/displayTexts'
import {episodeHasVideo} from '#/data/content/media'
import {getEpisodeProgress} from '#/data/content/progress'
import type {Episode} from '#/data/content/records'
import {hasBrimolaPlus} from '#/data/content/tier'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {generateEpisodeAccessibilityLabel} from '#/design/accessibility/labels'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {ProgressBar} from '#/design/episode/ProgressBar'
import {Image, type ImageSource} from '#/design/primitives/Image'
import {Text} from '#/design/Text'
import {MediaAPIContext} from '#/playback/player/contexts'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import type {FeaturedCardProps} from './FeaturedContentCard'
import {FeaturedGridTile} from './FeaturedGridTile'
import {lineStyles} from './FeaturedListTile'
import {Play} from './Play'

export const FeaturedEpisodeCard = ({item: {episode}, ...card}: FeaturedCardProps) => (episode ? <EpisodeCard episode={episode} {...card} /> : null)

function EpisodeCard({episode, trackEventCallback, forList = false}: Omit<FeaturedCardProps, 'item'> & {episode: Episode}) {
  const dispatch = useAppDispatch()
  const {play} = useContext(MediaAPIContext)
  const cloudinaryID = useCloudinaryID()
  const isPlusUser = useAppSelector(state => hasBrimolaPlus(state.customer.customer))
  const isVideoEnabled = useAppSelector(state => state.config.video.enabled)
  const progress = useAppSelector(({audioPlayer}) =>
    audioPlayer.currentEpisode?.id === episode.id ? audioPlayer.percentageCompleted : getEpisodeProgress(episode),
  )
  const duration = formatDuration(episode.duration, episode.durationPlus, isPlusUser)

  const look = {
    episode,
    progress,
    hasVideo: isVideoEnabled === true && episodeHasVideo({episode}),
    metadata: getEpisodeMetadata({episode, isPlusUser, shortLabels: true}),
    duration: getDurationDisplay(duration),
    spokenDuration: getDurationDisplay(duration, true) ?? undefined,
    imageSource: getEpisodeImage({
      episode,
      images: episode.images,
      seriesImages: episode.series?.images,
      width: IMAGE_STANDARD_SIZES.SMALL,
      cloudinaryID,
      cloudinaryWidth: CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH,
    }),
    onPress: () => {
      trackEventCallback()
      void dispatch(navigateToPlayerWithEpisodeId({episodeID: episode.id, cloudinaryID, playMedia: play}))
    },
  }
  return forList ? <Line {...look} /> : <Tile {...look} accessibilityLabel={generateEpisodeAccessibilityLabel({episode, isEntitled: isPlusUser})} />
}

type Look = {
  episode: Episode
  /** 0 to 100. */
  progress: number | null
  hasVideo: boolean
  metadata: string | null
  duration: string | null
  spokenDuration?: string
  imageSource: ImageSource
  onPress: () => void
}

const Tile = ({episode, progress, hasVideo, metadata, duration, spokenDuration, ...tile}: Look & {accessibilityLabel: string}) => (
  <FeaturedGridTile
    {...tile}
    title={episode.title ?? ''}
    testID="feature-content-card-episode"
    overlay={
      <>
        <View style={styles.play}>
          <Play />
        </View>
        <ProgressBar percent={progress} containerStyle={styles.progress} />
      </>
    }
  >
    <DotSeparatedText elementOne={metadata} elementTwo={duration} accessibilityLabelTwo={spokenDuration} elementTwoTestID="featured-episodes" />
    <BadgeRow explicit={episode.explicit} video={hasVideo} />
  </FeaturedGridTile>
)

const Line = ({episode, progress, hasVideo, metadata, duration, imageSource, onPress}: Look) => (
  <TouchableOpacity
    accessible={!isAutomation}
    accessibilityLabel={`Play ${episode.title ?? ''}`}
    accessibilityRole={AccessibilityRole.BUTTON}
    onPress={onPress}
    style={lineStyles.line}
    testID="feature-content-card-list-episode"
  >
    <View>
      <Image source={imageSource} style={lineStyles.artwork} />
      <ProgressBar percent={progress} containerStyle={styles.progress} />
    </View>
    <View style={lineStyles.texts}>
      <Text textStyle="tab16" numberOfLines={2} decodeXmlEntities>
        {episode.title}
      </Text>
      <View style={lineStyles.facts}>
        <BadgeRow explicit={episode.explicit} video={hasVideo} style={styles.badges} />
        <DotSeparatedText
          elementOne={episode.episodeNumber ? `E${episode.episodeNumber}` : null}
          elementOneTestID="episode-list-number-text"
          elementTwo={metadata}
          elementTwoTestID="episode-list-meta-data"
          elementThree={duration}
          elementThreeTestID="episode-list-duration-display"
          containerStyle={styles.texts}
        />
      </View>
    </View>
  </TouchableOpacity>
)

const styles = StyleSheet.create({
  play: {position: 'absolute', top: 48, left: 48, width: 64, height: 64},
  progress: {position: 'absolute', bottom: 0, left: 0},
  badges: {marginTop: 0, marginRight: 6},
  texts: {flexShrink: 1, flexWrap: 'wrap'},
})
