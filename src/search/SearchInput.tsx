import {type ComponentProps, useEffect, useState} from 'react'
import {Keyboard, StyleSheet, TextInput, TouchableOpacity, View} from 'react-native'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {SearchMuted} from '#/design/icons/app/SearchMuted'
import {TouchableText} from '#/design/primitives/TouchableText'
import {colors} from '#/design/tokens/colors'
import {useFont} from '#/design/tokens/loadFonts'
import {textStyles} from '#/design/tokens/textStyles'
import {ifStillMounted} from '#/platform/async/staleResponses'
import {ClearForm} from './ClearForm'
import {autocompleteSearch, SHORTEST_QUERY, type Suggestion} from './suggestions'

type SearchInputProps = {
  value: string
  onChangeText: (text: string) => void
  onSubmitSearch?: (text: string) => void
  /** Called after "Cancel" has cleared the input. */
  resetDisplay?: () => void
  onFocused?: () => void
  setAutocompleteData?: (suggestions: Suggestion[]) => void
  autocompleteIndex: string
  autocompleteDisabled?: boolean
  autocompleteHitsPerPage?: number
}

const PLACEHOLDER = 'Search shows and episodes'
const noop = () => undefined

/** The search input. Fetches suggestions as the user types, and passes them to `setAutocompleteData`. */
export function SearchInput({
  value,
  onChangeText,
  onSubmitSearch = noop,
  resetDisplay = noop,
  onFocused = noop,
  setAutocompleteData = noop,
  autocompleteIndex,
  autocompleteDisabled = false,
  autocompleteHitsPerPage = 5,
}: SearchInputProps) {
  const [isActive, setIsActive] = useState(false)
  const [placeholder, setPlaceholder] = useState(PLACEHOLDER)
  useFont(textStyles.body16.fontFamily)

  const clear = () => {
    setIsActive(false)
    onChangeText('')
    setPlaceholder(PLACEHOLDER)
    Keyboard.dismiss()
  }

  const shouldFetch = !autocompleteDisabled && value.length >= SHORTEST_QUERY
  useEffect(() => {
    if (!shouldFetch) return setAutocompleteData([])
    return ifStillMounted(autocompleteSearch({query: value, indexName: autocompleteIndex, hitsPerPage: autocompleteHitsPerPage}), setAutocompleteData)
  }, [shouldFetch, value, autocompleteIndex, autocompleteHitsPerPage, setAutocompleteData])

  return (
    <View style={styles.row} accessibilityRole={AccessibilityRole.SEARCH}>
      <View style={styles.field}>
        <View style={styles.glass}>
          <SearchMuted />
        </View>
        <TextInput
          value={value}
          onChangeText={onChangeText}
          onFocus={() => {
            onFocused()
            setIsActive(true)
            setPlaceholder('')
          }}
          onBlur={() => setPlaceholder(PLACEHOLDER)}
          onSubmitEditing={() => onSubmitSearch(value)}
          placeholder={placeholder}
          placeholderTextColor={colors.OffWhite}
          accessibilityLabel="Search Input"
          returnKeyType="search"
          enablesReturnKeyAutomatically
          autoCorrect={false}
          keyboardAppearance="dark"
          selectionColor="#fff"
          maxFontSizeMultiplier={1}
          style={styles.input}
        />
        {value !== '' && (
          <TouchableOpacity
            {...keepInputFocused}
            onPress={() => onChangeText('')}
            style={styles.clear}
            hitSlop={SLOP}
            accessibilityLabel="Clear text"
            accessibilityRole={AccessibilityRole.BUTTON}
            testID="X"
          >
            <View style={styles.cross}>
              <ClearForm />
            </View>
          </TouchableOpacity>
        )}
      </View>
      {isActive && (
        <TouchableText
          text="Cancel"
          onPress={() => {
            clear()
            resetDisplay()
          }}
          textProps={cancelText}
          containerStyle={styles.cancel}
        />
      )}
    </View>
  )
}

const SLOP = {top: 13, bottom: 13, left: 13, right: 13}

// In a browser, a press would blur the text input. On phones it does not.
const keepInputFocused = {onMouseDown: (event: {preventDefault(): void}) => event.preventDefault()} as object

const cancelText: ComponentProps<typeof TouchableText>['textProps'] = {textStyle: 'bodyMuted14', style: {color: colors.LightBlue}, maxFontSizeMultiplier: 1}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', paddingHorizontal: 20, paddingBottom: 12},
  field: {flex: 1, flexDirection: 'row', alignItems: 'center', height: 44, paddingHorizontal: 12, borderRadius: 22, backgroundColor: colors.Black40},
  glass: {width: 25, height: 24},
  input: {...textStyles.body16, flex: 1, minWidth: 0, lineHeight: 20, height: '100%', marginLeft: 8, padding: 0, outlineStyle: 'solid', outlineWidth: 0},
  clear: {width: 18, height: 18, marginLeft: 8, alignItems: 'center', justifyContent: 'center', borderRadius: 9, backgroundColor: colors.White},
  cross: {width: 10, height: 10},
  cancel: {marginLeft: 14, paddingVertical: 10},
})
