import DateTimePicker from '@react-native-community/datetimepicker'
import type {DateFieldProps} from './contract'
import {fromDay, toDay} from './date'

export function DateField({value, maximum, onChange}: DateFieldProps) {
  return (
    <DateTimePicker
      mode="date"
      display="default"
      value={fromDay(value)}
      maximumDate={maximum ? fromDay(maximum) : undefined}
      onChange={(event, date) => onChange(event.type === 'set' && date ? toDay(date) : null)}
    />
  )
}
