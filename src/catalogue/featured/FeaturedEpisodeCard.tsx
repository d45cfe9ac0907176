import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import {CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH, getEpisodeImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import {getSeasonEpisodeNumberDisplay} from '#/data/content/displayTexts'
import type {Episode} from '#/data/content/records'
import {useAppDispatch} from '#/data/store/hooks'
import {generateEpisodeAccessibilityLabel} from '#/design/accessibility/labels'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {Image} from '#/design/primitives/Image'
import {WaitingRing} from '#/design/primitives/WaitingRing'
import {Text} from '#/design/Text'
import {useWaiting} from '#/design/useWaiting'
import {navigateToPlayerWithEpisodeId} from '#/playback/player/entry'
import {EpisodeProgress} from './EpisodeProgress'
import {EpisodeTile} from './EpisodeTile'
import type {FeaturedCardProps} from './FeaturedContentCard'
import {lineStyles} from './FeaturedListTile'
import {useEpisodeFacts} from './useEpisodeFacts'

export const FeaturedEpisodeCard = ({item: {episode}, ...card}: FeaturedCardProps) => (episode ? <EpisodeCard episode={episode} {...card} /> : null)

function EpisodeCard({episode, trackEventCallback, forList = false}: Omit<FeaturedCardProps, 'item'> & {episode: Episode}) {
  const dispatch = useAppDispatch()
  const {isPlusUser} = useEpisodeFacts(episode)

  const press = () => {
    trackEventCallback()
    return dispatch(navigateToPlayerWithEpisodeId({episodeID: episode.id}))
  }
  if (forList) return <Line episode={episode} onPress={press} />
  return (
    <EpisodeTile
      episode={episode}
      images={episode.images}
      imageWidth={CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH}
      placeholderText={episode.title ?? ''}
      accessibilityLabel={generateEpisodeAccessibilityLabel({episode, isEntitled: isPlusUser})}
      onPress={press}
      testID="feature-content-card-episode"
      durationTestID="featured-episodes"
    />
  )
}

function Line({episode, onPress}: {episode: Episode; onPress: () => Promise<void>}) {
  const {isWaiting, waitFor} = useWaiting()
  const {metadata, duration, hasVideo} = useEpisodeFacts(episode)
  // In a serialized show, `metadata` is the number instead of the date.
  const isNumbered = metadata === getSeasonEpisodeNumberDisplay({episode, shortLabels: true})
  const imageSource = getEpisodeImage({
    episode,
    images: episode.images,
    seriesImages: episode.series?.images,
    width: IMAGE_STANDARD_SIZES.SMALL,
    cloudinaryWidth: CLOUDINARY_FEATURED_EPISODE_CARD_IMAGE_WIDTH,
  })
  return (
    <TouchableOpacity
      accessible={!isAutomation}
      accessibilityLabel={`Play ${decode(episode.title)}`}
      accessibilityRole={AccessibilityRole.BUTTON}
      onPress={() => void waitFor(onPress())}
      style={lineStyles.line}
      testID="feature-content-card-list-episode"
    >
      <View>
        <Image source={imageSource} style={lineStyles.artwork} />
        <EpisodeProgress episode={episode} />
        {isWaiting && <WaitingRing />}
      </View>
      <View style={lineStyles.texts}>
        <Text textStyle="tab16" numberOfLines={2} decodeXmlEntities>
          {episode.title}
        </Text>
        <View style={lineStyles.facts}>
          <BadgeRow explicit={episode.explicit} video={hasVideo} style={styles.badges} />
          <DotSeparatedText
            elementOne={isNumbered ? metadata : episode.episodeNumber ? `E${episode.episodeNumber}` : null}
            elementOneTestID="episode-list-number-text"
            elementTwo={isNumbered ? null : metadata}
            elementTwoTestID="episode-list-meta-data"
            elementThree={duration}
            elementThreeTestID="episode-list-duration-display"
            containerStyle={styles.texts}
          />
        </View>
      </View>
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({
  badges: {marginTop: 0, marginRight: 6},
  texts: {flexShrink: 1, flexWrap: 'wrap'},
})
