import {useMemo, useRef, useState} from 'react'
import {FlatList, Modal, StyleSheet, TextInput, TouchableOpacity, View} from 'react-native'
import {SafeAreaView} from 'react-native-safe-area-context'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {Close} from '#/design/icons/app/Close'
import {TouchableIcon} from '#/design/primitives/TouchableIcon'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {textStyles} from '#/design/tokens/textStyles'
import {type Country, countries} from './countries'

const ROW = 48

// Without accents, so that "cote" finds "Côte", and "Åland" is listed under A.
const withoutAccents = (text: string) => text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
const initialOf = ({name}: Country) => withoutAccents(name).charAt(0).toUpperCase()

type CountryPickerProps = {onChoose: (country: Country) => void; onClose: () => void}

export function CountryPicker({onChoose, onClose}: CountryPickerProps) {
  const [filter, setFilter] = useState('')
  const list = useRef<FlatList<Country>>(null)
  const found = useMemo(() => countries.filter(({name}) => withoutAccents(name).includes(withoutAccents(filter.trim()))), [filter])
  const initials = useMemo(() => [...new Set(found.map(initialOf))], [found])
  const goTo = (initial: string) => list.current?.scrollToIndex({index: found.findIndex(country => initialOf(country) === initial), animated: false})

  return (
    <Modal animationType="slide" onRequestClose={onClose} aria-label="Countries">
      <SafeAreaView style={styles.screen}>
        <View style={styles.top}>
          <TouchableIcon IconComponent={Close} onPress={onClose} containerStyle={styles.close} accessible accessibilityLabel="Close" />
          <TextInput
            value={filter}
            onChangeText={setFilter}
            placeholder="Search for a country"
            placeholderTextColor={colors.CloudyBlue}
            autoCorrect={false}
            maxFontSizeMultiplier={1.2}
            accessibilityLabel="Search for a country"
            style={styles.filter}
          />
        </View>
        <View style={styles.lists}>
          <FlatList
            ref={list}
            data={found}
            keyExtractor={({code}) => code}
            getItemLayout={(_, index) => ({length: ROW, offset: ROW * index, index})}
            keyboardShouldPersistTaps="handled"
            ListEmptyComponent={<Text textStyle="body18regular" style={styles.none} text="No Results" />}
            renderItem={({item}) => (
              <TouchableOpacity onPress={() => onChoose(item)} style={styles.row} accessibilityRole={AccessibilityRole.BUTTON}>
                <Text textStyle="body18regular" numberOfLines={1} maxFontSizeMultiplier={1.2}>
                  {`${item.name} (+${item.callingCode})`}
                </Text>
              </TouchableOpacity>
            )}
          />
          <View style={styles.index}>
            {initials.map(initial => (
              <TouchableOpacity key={initial} onPress={() => goTo(initial)} style={styles.initial} accessibilityRole={AccessibilityRole.BUTTON}>
                <Text textStyle="heading12" maxFontSizeMultiplier={1}>
                  {initial}
                </Text>
              </TouchableOpacity>
            ))}
          </View>
        </View>
      </SafeAreaView>
    </Modal>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  top: {flexDirection: 'row', alignItems: 'center', padding: 12, gap: 8},
  close: {width: 44, height: 44, padding: 10},
  filter: {...textStyles.body18regular, flex: 1, minWidth: 0, height: 44, outlineStyle: 'solid', outlineWidth: 0},
  lists: {flex: 1, flexDirection: 'row'},
  row: {height: ROW, justifyContent: 'center', paddingHorizontal: 20},
  none: {marginTop: 12, textAlign: 'center'},
  index: {width: 32, paddingBottom: 12},
  initial: {flex: 1, maxHeight: 28, alignItems: 'center', justifyContent: 'center'},
})
