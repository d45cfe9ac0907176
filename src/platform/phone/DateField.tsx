import DateTimePicker, {DateTimePickerAndroid} from '@react-native-community/datetimepicker'
import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import type {DateFieldProps} from './contract'
import {fromDay, toDay} from './date'

const optionsOf = ({value, maximum, onChange}: DateFieldProps) => ({
  value: fromDay(value),
  maximumDate: maximum ? fromDay(maximum) : undefined,
  onValueChange: (_event: unknown, date: Date) => onChange(toDay(date)),
})

function DateDialog(props: DateFieldProps) {
  // Opened once on mount: the package's component would reset the dialog on each re-render.
  const open = useEffectEvent(() => DateTimePickerAndroid.open({...optionsOf(props), onDismiss: () => props.onChange(null)}))
  useEffect(() => {
    open()
    return () => void DateTimePickerAndroid.dismiss('date')
  }, [])
  return null
}

// The default display is a small button that opens a calendar.
const InlinePicker = (props: DateFieldProps) => <DateTimePicker mode="date" display="spinner" {...optionsOf(props)} />

export const DateField = Platform.OS === 'ios' ? InlinePicker : DateDialog
