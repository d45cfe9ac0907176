import {useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet, TextInput, TouchableOpacity, View} from 'react-native'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Down} from '#/design/icons/app/Down'
import {Text} from '#/design/Text'
import {authStyles} from '#/design/tokens/authStyles'
import type {Country} from './countries'
import {getPhoneNumber, tidyNumber} from './values'

// Lazy: the list of countries loads when the picker is opened.
const loadPicker = async () => (await import('./CountryPicker')).CountryPicker

type PhoneInputProps = {render?: boolean; setPhone?: (phone: string) => void}

export function PhoneInput({render = false, setPhone = () => {}}: PhoneInputProps) {
  const [country, setCountry] = useState<Country>({name: 'United States', code: 'US', callingCode: '1'})
  const [isOpen, setIsOpen] = useState(false)
  const [number, setNumber] = useState('')
  const {data: CountryPicker} = useAsyncData(isOpen ? loadPicker : null)

  const report = useEffectEvent(setPhone)
  useEffect(() => report(getPhoneNumber(country.callingCode, number)), [country.callingCode, number])

  if (!render) return null
  const choose = (chosen: Country) => {
    setCountry(chosen)
    setIsOpen(false)
  }
  return (
    <View style={styles.field}>
      <Text textStyle="formLabel">Phone Number</Text>
      <View style={styles.row}>
        <TouchableOpacity
          onPress={() => setIsOpen(true)}
          style={styles.country}
          accessible
          accessibilityRole={AccessibilityRole.BUTTON}
          accessibilityLabel={`Country, ${country.name}, +${country.callingCode}`}
        >
          <Text textStyle="heading28" maxFontSizeMultiplier={1}>
            {country.code}
          </Text>
          <Text textStyle="heading28" maxFontSizeMultiplier={1}>
            {`+${country.callingCode}`}
          </Text>
          <View style={styles.icon}>
            <Down />
          </View>
        </TouchableOpacity>
        <TextInput
          value={number}
          onChangeText={text => setNumber(tidyNumber(country.callingCode, text))}
          keyboardType="number-pad"
          textContentType="telephoneNumber"
          autoComplete="tel-national"
          maxFontSizeMultiplier={1}
          accessibilityLabel="Phone Number"
          style={[authStyles.input, styles.number]}
        />
      </View>
      <Text textStyle="bodyMuted12" style={styles.disclaimer}>
        We ask for your phone number so that we can reach you about your account and your shows.
      </Text>
      {CountryPicker && <CountryPicker onChoose={choose} onClose={() => setIsOpen(false)} />}
    </View>
  )
}

const styles = StyleSheet.create({
  field: {marginTop: 32},
  // Wraps if a whole number does not fit beside the country.
  row: {flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', columnGap: 16, rowGap: 8},
  country: {minWidth: 150, flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 2},
  icon: {width: 16, height: 16},
  number: {flexGrow: 1, flexBasis: 180, minWidth: 0, outlineStyle: 'solid', outlineWidth: 0},
  disclaimer: {marginTop: 8},
})
