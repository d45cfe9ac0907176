/*
 * Draws the parts of the year in review that come from names rather than numbers, and the closing
 * lines. The genre and the animal are looked up by the server's names in the picture tables. They
 * treat a name without a picture differently: a genre is written out as text in place of its
 * picture, while an animal is replaced by the default one.
 */
import {StyleSheet, View} from 'react-native'
import {Image} from '#/design/primitives/Image'
import {colors} from '#/design/tokens/colors'
import {StatText} from '../StatText'
import {DEFAULT_ANIMAL_NAME, DEFAULT_GENRE_NAME, listeningAnimals, listeningTopics} from '../yearInReview'

/**
 * The default genre name has a picture like the others, but also gets an extra line below it that
 * completes the sentence.
 */
export function Genre({name}: {name: string}) {
  // The key must match exactly, including its case: "True Crime" finds its picture, while "true
  // crime" finds none and is written as "TRUE CRIME".
  const picture = listeningTopics[name]
  return (
    <View style={styles.band}>
      {/* One text, so that both lines shrink to the same size. */}
      <StatText text={'YOU LIKE A MIX OF TOPICS\nBUT YOUR FAV GENRE BY FAR WAS'} textStyle="listeningStatsClosing" fitLines={2} style={styles.line} />
      {picture ? (
        <Image local source={picture} resizeMode="contain" style={styles.topic} accessibilityLabel={name} />
      ) : (
        <View style={[styles.topic, styles.written]}>
          <StatText text={name.toUpperCase()} textStyle="listeningStatsGenre" fitLines={1} style={styles.genre} />
        </View>
      )}
      {name === DEFAULT_GENRE_NAME && <StatText text="TO DISCOVER YOURS!" textStyle="listeningStatsClosing" fitLines={1} style={styles.line} />}
    </View>
  )
}

/** The time of day at which the user listens most, as an animal. */
export function Animal({name}: {name?: string | null}) {
  // A missing name and an unknown one both end at the default animal.
  const animal = listeningAnimals[name ?? ''] ?? listeningAnimals[DEFAULT_ANIMAL_NAME]
  // The table's type lets each entry be undefined, so the check is needed even for the default,
  // which the table does contain.
  if (!animal) return null
  return <Image local source={animal.image} resizeMode="contain" style={styles.animal} accessibilityLabel={`${animal.name}, ${animal.time}`} />
}

/**
 * The lines are two texts, each fitted on its own, so on a narrow screen they can shrink to
 * different sizes, unlike the heading in Genre.
 */
export const Closing = () => (
  <View style={styles.closing}>
    <StatText text="NEW YEAR. NEW PODS" textStyle="listeningStatsClosing" fitLines={1} style={styles.line} />
    <StatText text="NEW OBSESSION. READY?" textStyle="listeningStatsClosing" fitLines={1} style={styles.line} />
  </View>
)

const styles = StyleSheet.create({
  band: {alignItems: 'center', paddingHorizontal: 20, paddingVertical: 24, backgroundColor: colors.Mint},
  line: {color: colors.Obsidian, textAlign: 'center'},
  topic: {width: '100%', height: 220, marginVertical: 16},
  // Looks like the pictures of the other genres.
  written: {justifyContent: 'center', paddingHorizontal: 20, borderRadius: 20, backgroundColor: colors.Obsidian},
  genre: {width: '100%', textAlign: 'center'},
  animal: {width: '100%', height: 500, marginVertical: 20},
  closing: {height: 140, alignItems: 'center', justifyContent: 'center', gap: 4, backgroundColor: colors.Mint},
})
