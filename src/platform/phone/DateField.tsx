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
  // Opened once: the package's component would set the dialog back each time it is drawn.
  const open = useEffectEvent(() => DateTimePickerAndroid.open({...optionsOf(props), onDismiss: () => props.onChange(null)}))
  useEffect(() => {
    open()
    return () => void DateTimePickerAndroid.dismiss('date')
  }, [])
  return null
}

// Left to itself the system would draw a small button that opens a calendar.
const PickerInPlace = (props: DateFieldProps) => <DateTimePicker mode="date" display="spinner" {...optionsOf(props)} />

export const DateField = Platform.OS === 'ios' ? PickerInPlace : DateDialog
