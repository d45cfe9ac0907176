/*
 * Turns the untyped JSON that comes with a video card into checked fields, and renders those
 * fields as the text block under the video. A field that is absent or of the wrong type ends up
 * undefined, and its line is left out.
 */
import {StyleSheet, View} from 'react-native'
import {parse} from '#/core/values'
import {formatDate} from '#/data/content/displayTexts'
import {ExplicitBadgeMini} from '#/design/icons/player/ExplicitBadgeMini'
import {Text} from '#/design/Text'

type VideoMetadata = {seriesName?: string; title?: string; date?: string | number; explicit?: boolean}

/** Parses the JSON metadata of the video's card. */
export function parseVideoMetadata(metadata?: string | null): VideoMetadata {
  // Null or undefined metadata is read as an empty object, and so is a nullish parse result, so
  // the destructuring cannot throw on them.
  const {seriesName, title, date, explicit} = (parse(metadata ?? '{}', 'HeroVideoPlayer') ?? {}) as Record<keyof VideoMetadata, unknown>
  const text = (value: unknown) => (typeof value === 'string' ? value : undefined)
  // Only a real boolean true shows the badge: the string "true" gives false. A numeric date is
  // kept as a number.
  return {seriesName: text(seriesName), title: text(title), date: typeof date === 'number' ? date : text(date), explicit: explicit === true}
}

export function HeroVideoMetadata({seriesName, title, date, explicit}: VideoMetadata) {
  const day = formatDate(date)
  return (
    <View style={styles.block}>
      {seriesName && (
        <Text textStyle="body16" decodeXmlEntities testID="herovideo-series-name">
          {seriesName}
        </Text>
      )}
      {title && (
        <Text textStyle="heading20" decodeXmlEntities testID="herovideo-title">
          {title}
        </Text>
      )}
      <View style={styles.line}>
        {day && (
          <Text textStyle="body16" testID="herovideo-date">
            {day}
          </Text>
        )}
        {explicit && <ExplicitBadgeMini height={18} />}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  block: {marginTop: 24, marginHorizontal: 20},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
})
