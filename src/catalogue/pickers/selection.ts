import type {SortChoice, SortSettings} from '#/data/content/episodeLists'

export type PickerValue = {
  /** The label of the option's group. */
  method: string
  option: string
}
export type PickerOption = {label: string; value: PickerValue}
export type PickerGroup = {label: string; options?: PickerOption[]}

/** `SortSettings` for a picker have a single key, the screen. Returns the choices under it. */
export const getChoices = (selection: SortSettings): SortChoice => Object.values(selection)[0] ?? {}

function withChoice(selection: SortSettings, method: string, choice: string | string[]): SortSettings {
  const [screen = ''] = Object.keys(selection)
  return {[screen]: {...selection[screen], [method]: choice}}
}

export const choose = (selection: SortSettings, {method, option}: PickerValue) => withChoice(selection, method, option)

/** The checked options of a group. */
export function getChecked(selection: SortSettings, method: string): string[] {
  const choice = getChoices(selection)[method]
  return Array.isArray(choice) ? choice : []
}

export function toggle(selection: SortSettings, {method, option}: PickerValue) {
  const checked = getChecked(selection, method)
  return withChoice(selection, method, checked.includes(option) ? checked.filter(other => other !== option) : [...checked, option])
}
