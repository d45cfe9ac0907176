import {useEffect, useState} from 'react'
import {StyleSheet, TouchableOpacity} from 'react-native'
import {deviceInfo} from '#/core/deviceInfo'
import {ANALYTICS_ITEM_SELECTED_VALUES, EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {SCREEN_BROWSE} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {calculateImageHeight} from '#/design/measure'
import {Image} from '#/design/primitives/Image'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {WORDMARK_HOMEPAGES, type Wordmark} from './wordmarks/wordmarks'

const MARGIN = 20

type AllSeriesButtonProps = {
  selectedWordmark: Wordmark | null
  /** Index on the screen. */
  rowIndex: number
  label?: string
}

/** A banner that opens the list of all podcasts. */
export function AllSeriesButton({selectedWordmark, rowIndex, label = ''}: AllSeriesButtonProps) {
  const {navigate} = useBrimolaNavigation()
  const isForKids = selectedWordmark?.value === WORDMARK_HOMEPAGES.HOME_KIDS
  const uri = useAppSelector(({config}) => (isForKids ? config.kids_all_series_image_br : config.home_all_series_image))
  const [height, setHeight] = useState(0)
  useEffect(() => {
    if (uri) return ifStillMounted(calculateImageHeight(uri, deviceInfo.width - 2 * MARGIN), setHeight)
  }, [uri])
  if (!uri) return null

  const open = () => {
    trackEvent(EVENTS.ITEM_SELECTED, {
      object_label: 'All Podcasts',
      object_type: ANALYTICS_ITEM_SELECTED_VALUES.BUTTON,
      shelf_name: label,
      shelf_selection: rowIndex + 1,
      position_on_shelf_selection: 1,
    })
    navigate(SCREEN_BROWSE)
  }
  return (
    <TouchableOpacity
      onPress={open}
      style={styles.button}
      accessibilityLabel="Open All Podcasts list"
      accessibilityHint="Open All Podcasts list"
      accessibilityRole={AccessibilityRole.BUTTON}
      testID="all-series-button"
    >
      <Image source={{uri}} resizeMode="contain" style={{width: '100%', height}} />
    </TouchableOpacity>
  )
}

const styles = StyleSheet.create({button: {margin: MARGIN}})
