import {onboarding} from '#/core/config/texts'
import {capitalize} from '#/core/text'

export type PickerItem = {label?: string; value?: string}

/** What a date picker starts with. */
export const getDefaultDateValue = (): Date => new Date()

export const getDefaultSelectValue = (items?: PickerItem[]): string | undefined => items?.[0]?.value

const DISPLAYED_DATE = {month: 'long', day: 'numeric', year: 'numeric'} as const

/** "May 3, 1990" */
export const getDisplayDate = (selectedValue?: Date | null): string => (selectedValue ? selectedValue.toLocaleDateString('en-US', DISPLAYED_DATE) : '')

export const getDisplaySelect = (items?: PickerItem[], selectedValue?: string | null): string =>
  (selectedValue && items?.find(({value}) => value === selectedValue)?.label) || ''

const NO_RESPONSE = 'noResponse'

/** The label under which the gender was chosen. Empty if the user prefers not to say. */
export function getDisplayGender(items?: PickerItem[], gender?: string | null): string {
  if (!gender || gender === NO_RESPONSE) return ''
  return getDisplaySelect(items, gender) || getDisplaySelect(onboarding.gender_options, gender) || capitalize(gender)
}

/** Autofill adds spaces, brackets and often the calling code. Some keyboards type Arabic or Persian digits. */
export function tidyNumber(callingCode: string, typed: string): string {
  const number = typed.replace(/[\u0660-\u0669\u06F0-\u06F9]/g, digit => String(digit.charCodeAt(0) % 16)).replace(/[^\d+]/g, '')
  return number.startsWith(`+${callingCode}`) ? number.slice(callingCode.length + 1) : number
}

/** In the format that the account stores. A calling code that the user typed wins over the chosen country. */
export function getPhoneNumber(callingCode: string, number: string): string {
  if (!/\d/.test(number)) return ''
  return number.startsWith('+') ? number : `+${callingCode}${number}`
}
