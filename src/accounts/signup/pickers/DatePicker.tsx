import {useState} from 'react'
import {Calendar} from '#/design/icons/app/Calendar'
import {DateField} from '#/platform/phone/DateField'
import {fromDay, toDay} from '#/platform/phone/date'
import {phone} from '#/platform/phone/phone'
import {PickerInput} from './PickerInput'
import {PickerModal} from './PickerModal'
import {getDefaultDateValue, getDisplayDate} from './values'

type DatePickerProps = {inputLabel?: string; onChange?: (date: Date | null) => void; render?: boolean; selectedValue?: Date | null}

/** Picks a date up to today. Android uses a dialog; iOS a sheet that calls `onChange` when it closes. */
export function DatePicker({inputLabel = '', onChange = () => {}, render = false, selectedValue = null}: DatePickerProps) {
  const [draft, setDraft] = useState(selectedValue)
  const [isOpen, setIsOpen] = useState(false)
  if (!render) return null

  const isIos = phone.os === 'ios'
  const close = (date: Date | null) => {
    setIsOpen(false)
    setDraft(date)
    if (isIos || date !== draft) onChange(date)
  }
  const choose = (day: string | null) => {
    const date = day ? fromDay(day) : draft
    if (isIos) setDraft(date)
    else close(date)
  }
  const renderPicker = () => <DateField value={toDay(draft ?? getDefaultDateValue())} maximum={toDay(new Date())} onChange={choose} />
  return (
    <>
      <PickerInput inputLabel={inputLabel} onPress={() => setIsOpen(true)} renderIcon={() => <Calendar />} selectedDisplay={getDisplayDate(selectedValue)} />
      {isIos ? <PickerModal name={inputLabel} showPicker={isOpen} onClose={() => close(draft)} renderPicker={renderPicker} /> : isOpen && renderPicker()}
    </>
  )
}
