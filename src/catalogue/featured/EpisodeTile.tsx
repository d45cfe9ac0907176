import {useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {getEpisodeImage, IMAGE_STANDARD_SIZES} from '#/data/content/artwork'
import type {Episode} from '#/data/content/records'
import {generateEpisodeAccessibilityLabel} from '#/design/accessibility/labels'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {DotSeparatedText} from '#/design/episode/DotSeparatedText'
import {WaitingRing} from '#/design/primitives/WaitingRing'
import {useWaiting} from '#/design/useWaiting'
import {EpisodeProgress} from './EpisodeProgress'
import {FeaturedGridTile} from './FeaturedGridTile'
import {Play} from './Play'
import {useEpisodeFacts} from './useEpisodeFacts'

type EpisodeTileProps = {
  episode: Episode
  /** The episode's artwork. If empty, the show's artwork is used. */
  images?: Episode['images']
  /** The width to request from the image service. */
  imageWidth: number
  /** The card shows a spinner until the returned promise settles. */
  onPress: () => unknown
  disabled?: boolean
  accessible?: boolean
  accessibilityLabel?: string
  placeholderText?: string
  testID: string
  titleTestID?: string
  metadataTestID?: string
  durationTestID?: string
}

/** An episode as a square card. A press plays it. */
export function EpisodeTile({episode, images, imageWidth, onPress, metadataTestID, durationTestID, ...tile}: EpisodeTileProps) {
  const {metadata, duration, spokenDuration, hasVideo} = useEpisodeFacts(episode)
  const {isWaiting, waitFor} = useWaiting()
  const imageSource = useMemo(
    () =>
      getEpisodeImage({
        episode,
        images,
        seriesImages: episode.series?.images,
        width: IMAGE_STANDARD_SIZES.SMALL,
        cloudinaryWidth: imageWidth,
      }),
    [episode, images, imageWidth],
  )
  return (
    <FeaturedGridTile
      placeholderText={[episode.series?.title, episode.title]}
      accessibilityLabel={generateEpisodeAccessibilityLabel({episode})}
      {...tile}
      onPress={() => void waitFor(onPress())}
      title={episode.title ?? ''}
      imageSource={imageSource}
      overlay={
        <>
          <View style={styles.play}>
            <Play />
            {isWaiting && <WaitingRing />}
          </View>
          <EpisodeProgress episode={episode} />
        </>
      }
    >
      <DotSeparatedText
        elementOne={metadata}
        elementOneTestID={metadataTestID}
        elementTwo={duration}
        elementTwoTestID={durationTestID}
        accessibilityLabelTwo={spokenDuration}
      />
      <BadgeRow explicit={episode.explicit} video={hasVideo} />
    </FeaturedGridTile>
  )
}

const styles = StyleSheet.create({play: {position: 'absolute', top: 48, left: 48, width: 64, height: 64}})
