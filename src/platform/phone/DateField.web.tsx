import {useEffect, useEffectEvent} from 'react'
import {systemDialog} from '../systemDialog'
import type {DateFieldProps} from './contract'
import {phoneDevice} from './phoneDevice'

/** As on phones: a dialog on Android, an inline picker on iOS. */
export function DateField(props: DateFieldProps) {
  return phoneDevice.state.os === 'ios' ? <InlinePicker {...props} /> : <DateDialog {...props} />
}

function InlinePicker({value, maximum, onChange}: DateFieldProps) {
  return (
    <input
      type="date"
      aria-label="Date"
      style={{margin: 'auto', padding: 12, fontSize: 20, colorScheme: 'dark'}}
      defaultValue={value}
      max={maximum}
      onChange={event => event.target.validity.valid && event.target.value && onChange(event.target.value)}
    />
  )
}

function DateDialog({value, maximum, onChange}: DateFieldProps) {
  const report = useEffectEvent(onChange)
  const open = useEffectEvent(() => {
    const input = document.createElement('input')
    Object.assign(input, {type: 'date', ariaLabel: 'Date', max: maximum ?? '', value})
    input.style.cssText = 'margin: 0 0 16px; padding: 8px; font: inherit; color-scheme: dark'
    const choose = () => report(input.validity.valid && input.value ? input.value : null)
    const dialog = systemDialog({
      title: 'Select date',
      buttons: [
        {text: 'OK', onPress: choose},
        {text: 'Cancel', onPress: () => report(null)},
      ],
    })
    dialog.firstElementChild?.after(input)
    return dialog
  })
  useEffect(() => {
    const dialog = open()
    return () => dialog.remove()
  }, [])
  return null
}
