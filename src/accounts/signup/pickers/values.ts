export type PickerItem = {label?: string; value?: string}

const DISPLAYED_DATE = {month: 'long', day: 'numeric', year: 'numeric'} as const

/** "May 3, 1990" */
export const getDisplayDate = (selectedValue?: Date | null): string => (selectedValue ? selectedValue.toLocaleDateString('en-US', DISPLAYED_DATE) : '')

export const getDisplaySelect = (items?: PickerItem[], selectedValue?: string | null): string =>
  (selectedValue && items?.find(({value}) => value === selectedValue)?.label) || ''
