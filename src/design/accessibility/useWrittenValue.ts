import {useId} from 'react'

/** For a control whose accessibility label omits its visible text: phones read that text as the value, browsers as the description. */
export function useWrittenValue(text?: string) {
  const id = useId()
  return {control: text ? {accessibilityValue: {text}, 'aria-describedby': id} : undefined, text: {id}}
}
