import {FullscreenPicker} from '#/catalogue/pickers/FullscreenPicker'
import {FILTER, Filter, SORT, SORT_NEW_TO_OLD, SORT_OLD_TO_NEW, type SortSettings} from '#/data/content/episodeLists'
import {removeModal} from '#/data/modal/modal'
import {useAppDispatch} from '#/data/store/hooks'

export const SORT_EPISODE_PICKER_KEY = 'sortEpisodePicker'

const group = (label: string, options: [label: string, option: string][]) => ({
  label,
  options: options.map(([name, option]) => ({label: name, value: {method: label, option}})),
})
const groups = [
  group(SORT, [
    ['Newest to Oldest', SORT_NEW_TO_OLD],
    ['Oldest to Newest', SORT_OLD_TO_NEW],
  ]),
  group(FILTER, [
    ['Unplayed', Filter.FILTER_UNPLAYED],
    ['Downloaded', Filter.FILTER_DOWNLOADS],
    ['All Episodes', Filter.FILTER_ALL_EPISODES],
  ]),
]

type SortEpisodePickerProps = {
  /** Sort and filter settings, by show id. */
  selected: SortSettings
  onChange?: (selected: SortSettings) => void
}

export function SortEpisodePicker({selected, onChange}: SortEpisodePickerProps) {
  const dispatch = useAppDispatch()
  if (!Object.keys(selected).length) return null
  return (
    <FullscreenPicker
      headerText="Episodes"
      selection={selected}
      buttonGroup={groups}
      onChange={onChange}
      onClose={() => dispatch(removeModal(SORT_EPISODE_PICKER_KEY))}
    />
  )
}
