import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import defaultArtwork from '#/assets/images/default-image.png'
import {Close} from '#/design/icons/app/Close'
import {Home} from '#/design/icons/app/Home'
import {Search} from '#/design/icons/app/Search'
import {HTML} from '#/design/primitives/HTML'
import {Image} from '#/design/primitives/Image'
import {Loader} from '#/design/primitives/Loader'
import {Spinner} from '#/design/primitives/Spinner'
import {TextTruncator} from '#/design/primitives/TextTruncator'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {TouchableText} from '#/design/primitives/TouchableText'
import {Text} from '#/design/Text'
import {FadeInView} from '#/search/FadeInView'
import {type Section, Specimen} from '../Specimen'

const STORY =
  'On a foggy morning in 1931 the keepers of a lighthouse stopped answering the radio. Ninety years later a sound engineer finds their last recording in a flea market, and with it a voice that should not be there. Each week she listens a little further, and each week somebody who knew the keepers calls her at night. A series about the sea, about listening, and about what stays on a tape when everyone has left the room.'

const ENCODED = 'Salt &amp; Smoke: a baker&#39;s diary of a year without sugar'
const TAGLINE = 'A series about the sea.'

const DESCRIPTION = `<p>Every Tuesday two friends read <strong>old letters</strong> aloud, and <em>sometimes</em> answer them.</p>
<p></p><p> <br> </p>
<p>More at <a href="https://example.com/letters">our page</a>, where you find:</p>
<ul><li>the letters</li><li>the maps &amp; the music</li></ul>
<p>Write to us.<script>document.title = 'The script ran'</script><img src="x" onerror="document.title = 'The picture ran'"></p>`

const UNSAFE_LINK = '<p>A link that <a href="javascript:document.title=\'The link ran\'">would run a script</a> opens nothing.</p>'

function Fading() {
  const [isVisible, setIsVisible] = useState(true)
  const [state, setState] = useState('fading in')
  const [callbacks] = useState({onShownCallback: () => setState('shown'), onHiddenCallback: () => setState('hidden')})
  return (
    <>
      <FadeInView visible={isVisible} {...callbacks}>
        <Text textStyle="heading20">The Keeper’s Log</Text>
      </FadeInView>
      <TouchableText text={isVisible ? 'Hide' : 'Show'} onPress={() => setIsVisible(!isVisible)} />
      <Text testID="fading-state">{state}</Text>
    </>
  )
}

export const sections: Section[] = [
  {
    title: 'Text',
    render: () => (
      <>
        <Specimen label="long text with “Read More”">
          <TextTruncator textStyle="body14" truncateLines={3} testID="truncated">
            {STORY}
          </TextTruncator>
        </Specimen>
        <Specimen label="a fixed excerpt">
          <TextTruncator textStyle="bodyMuted14" truncateLines={2} suppressTouchableText>
            {STORY}
          </TextTruncator>
        </Specimen>
        <Specimen label="short text needs no button">
          <TextTruncator textStyle="body14" truncateLines={3}>
            {TAGLINE}
          </TextTruncator>
        </Specimen>
        <Specimen label="decoded entities, at most one line">
          <Text textStyle="heading16" decodeXmlEntities numberOfLines={1}>
            {ENCODED}
          </Text>
        </Specimen>
        <Specimen label="text that can be pressed">
          <View style={styles.row}>
            <TouchableText text="Forgot password?" />
            <TouchableText text="Skip for now" textStyle="linkedText" />
          </View>
        </Specimen>
      </>
    ),
  },
  {
    title: 'HTML',
    render: () => (
      <>
        <Specimen label="a description with a script in it">
          <HTML html={DESCRIPTION} textStyle="body14" />
        </Specimen>
        <Specimen label="with empty lines, cut to four lines">
          <HTML html={DESCRIPTION} textStyle="body14" forceParagraphBreaks truncateProps={{truncateLines: 4, textStyle: 'body14'}} testID="truncated-html" />
        </Specimen>
        <Specimen label="centred, from outside">
          <HTML html={UNSAFE_LINK} textStyle="bodyMuted14" centerText />
        </Specimen>
      </>
    ),
  },
  {
    title: 'Pictures and icons to press',
    render: () => (
      <>
        <Specimen label="a remote picture without address, a local one, contained" style={styles.row}>
          <Image source={{uri: ''}} cacheMethod="none" style={styles.picture} />
          <Image local source={defaultArtwork} style={styles.picture} />
          <Image local source={defaultArtwork} style={styles.wide} resizeMode="contain" />
        </Specimen>
        <Specimen label="component, with a label, picture, disabled" style={styles.row}>
          <TouchableIcon IconComponent={Close} containerStyle={styles.icon} accessible accessibilityLabel="Close" />
          <TouchableIcon IconComponent={Home} containerStyle={styles.labelled} label="Home" accessible accessibilityLabel="Home" />
          <TouchableIcon IconComponent={defaultArtwork} iconStyle={styles.icon} accessible accessibilityLabel="Artwork" />
          <TouchableIcon IconComponent={Search} containerStyle={styles.icon} disabled accessible accessibilityLabel="Search" />
        </Specimen>
      </>
    ),
  },
  {title: 'Content that fades', render: () => <Fading />},
  {
    title: 'Loading',
    render: () => (
      <View style={styles.loading}>
        <Loader />
        <Spinner />
      </View>
    ),
  },
]

const styles = StyleSheet.create({
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 24},
  picture: {width: 72, height: 72, borderRadius: 4},
  wide: {width: 120, height: 72},
  icon: {width: 24, height: 24},
  labelled: {width: 56},
  loading: {flexDirection: 'row', height: 100, gap: 12},
})
