import {onboarding} from '#/core/config/texts'
import {capitalize} from '#/core/text'

export type PickerItem = {label?: string; value?: string}

const DISPLAYED_DATE = {month: 'long', day: 'numeric', year: 'numeric'} as const

/** "May 3, 1990" */
export const getDisplayDate = (selectedValue?: Date | null): string => (selectedValue ? selectedValue.toLocaleDateString('en-US', DISPLAYED_DATE) : '')

export const getDisplaySelect = (items?: PickerItem[], selectedValue?: string | null): string =>
  (selectedValue && items?.find(({value}) => value === selectedValue)?.label) || ''

const NOT_SAID = 'noResponse'

/** The gender in the words in which it was chosen. Nothing for a listener who would rather not say. */
export function getDisplayGender(items?: PickerItem[], gender?: string | null): string {
  if (!gender || gender === NOT_SAID) return ''
  return getDisplaySelect(items, gender) || getDisplaySelect(onboarding.gender_options, gender) || capitalize(gender)
}

/** Phones fill in their own number with blanks and brackets, often with its country in front. Some keyboards write Arabic or Persian digits. */
export function tidyNumber(callingCode: string, typed: string): string {
  const number = typed.replace(/[\u0660-\u0669\u06F0-\u06F9]/g, digit => String(digit.charCodeAt(0) % 16)).replace(/[^\d+]/g, '')
  return number.startsWith(`+${callingCode}`) ? number.slice(callingCode.length + 1) : number
}

/** As the account keeps it. A number that names another country than the chosen one is right. */
export function getPhoneNumber(callingCode: string, number: string): string {
  if (!/\d/.test(number)) return ''
  return number.startsWith('+') ? number : `+${callingCode}${number}`
}
