import {useId} from 'react'

/** For a control whose name leaves out what is written on it: phones read that as its value, browsers as its description. */
export function useWrittenValue(text?: string) {
  const id = useId()
  return {control: text ? {accessibilityValue: {text}, 'aria-describedby': id} : undefined, text: {id}}
}
