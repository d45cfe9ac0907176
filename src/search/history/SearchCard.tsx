import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {decode} from '#/core/text'
import {deleteSearchHistoryById} from '#/data/search/searchHistory'
import {useAppDispatch} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Exit} from '#/design/icons/app/Exit'
import {Image} from '#/design/primitives/Image'
import {WaitingRing} from '#/design/primitives/WaitingRing'
import {Text} from '#/design/Text'
import {useWaiting} from '#/design/useWaiting'

type SearchCardProps = {
  id: string
  title?: string
  subtitle?: string
  image?: string
  showRemoveIcon?: boolean
  /** The card shows a spinner until the returned promise settles. */
  onPress?: () => unknown
}

export function SearchCard({id, title = '', subtitle = '', image, showRemoveIcon = false, onPress = () => undefined}: SearchCardProps) {
  const dispatch = useAppDispatch()
  const {isWaiting, waitFor} = useWaiting()
  return (
    <View style={styles.row}>
      <TouchableOpacity accessible={!isAutomation} accessibilityRole={AccessibilityRole.BUTTON} onPress={() => void waitFor(onPress())} style={styles.result}>
        <View style={styles.artwork}>
          <Image source={{uri: image}} style={styles.artwork} />
          {isWaiting && <WaitingRing />}
        </View>
        <View style={styles.texts}>
          <Text textStyle="card16" numberOfLines={1} decodeXmlEntities>
            {title}
          </Text>
          <Text textStyle="body12" numberOfLines={1}>
            {subtitle}
          </Text>
        </View>
      </TouchableOpacity>
      {showRemoveIcon && (
        <TouchableOpacity
          onPress={() => dispatch(deleteSearchHistoryById(id))}
          hitSlop={SLOP}
          accessibilityLabel={`Remove ${decode(title)}`}
          accessibilityRole={AccessibilityRole.BUTTON}
          testID="Remove Search"
        >
          <Exit width={20} height={20} />
        </TouchableOpacity>
      )}
    </View>
  )
}

const SLOP = {top: 12, bottom: 12, left: 12, right: 12}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 88},
  result: {flex: 1, flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch', marginRight: 16},
  artwork: {width: 64, height: 64, borderRadius: 4},
  texts: {flex: 1, marginLeft: 12},
})
