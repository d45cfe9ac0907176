import type {SortChoice, SortSettings} from '#/data/content/episodeLists'

export type PickerValue = {
  /** The choice that is set: the label of the option's group. */
  method: string
  option: string
}
export type PickerOption = {label: string; value: PickerValue}
export type PickerGroup = {label: string; options?: PickerOption[]}

/** What a picker works on: the choices of one place, under its single key. */
export const choicesOf = (selection: SortSettings): SortChoice => Object.values(selection)[0] ?? {}

function withChoice(selection: SortSettings, method: string, choice: string | string[]): SortSettings {
  const [place = ''] = Object.keys(selection)
  return {[place]: {...selection[place], [method]: choice}}
}

export const choose = (selection: SortSettings, {method, option}: PickerValue) => withChoice(selection, method, option)

/** The values ticked in a group. */
export function tickedIn(selection: SortSettings, method: string): string[] {
  const choice = choicesOf(selection)[method]
  return Array.isArray(choice) ? choice : []
}

export function toggle(selection: SortSettings, {method, option}: PickerValue) {
  const ticked = tickedIn(selection, method)
  return withChoice(selection, method, ticked.includes(option) ? ticked.filter(other => other !== option) : [...ticked, option])
}
