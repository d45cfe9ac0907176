export type PickerItem = {label?: string; value?: string}

const DISPLAYED_DATE = {month: 'long', day: 'numeric', year: 'numeric'} as const

/** "May 3, 1990" */
export const getDisplayDate = (selectedValue?: Date | null): string => (selectedValue ? selectedValue.toLocaleDateString('en-US', DISPLAYED_DATE) : '')

export const getDisplaySelect = (items?: PickerItem[], selectedValue?: string | null): string =>
  (selectedValue && items?.find(({value}) => value === selectedValue)?.label) || ''

/** As the account keeps it. Phones fill in their own number with blanks and brackets, often with its country in front. */
export function getPhoneNumber(callingCode: string, typed: string): string {
  const digits = typed.replace(/\D/g, '')
  if (!digits) return ''
  return typed.trimStart().startsWith('+') ? `+${digits}` : `+${callingCode}${digits}`
}
