import {StyleSheet, TouchableOpacity, View} from 'react-native'
import {isAutomation} from '#/core/env'
import {AccessibilityRole} from '#/design/accessibility/vocabulary'
import {SearchMuted} from '#/design/icons/app/SearchMuted'
import {Text} from '#/design/Text'
import {colors} from '#/design/tokens/colors'
import {DEFAULT_FONT} from '#/design/tokens/fonts'
import {readHighlights, type Suggestion} from './suggestions'

type AutoCompleteResultsProps = {data: Suggestion[]; onSelectResult?: (query: string) => void}

export const AutoCompleteResults = ({data, onSelectResult = () => undefined}: AutoCompleteResultsProps) => (
  <View testID="Autocomplete_Results">
    {data.map((suggestion, index) => (
      <TouchableOpacity
        key={suggestion.query}
        onPress={() => onSelectResult(suggestion.query)}
        accessible={!isAutomation}
        accessibilityRole={AccessibilityRole.BUTTON}
        style={[styles.row, index > 0 && styles.divided]}
        testID={`autocomplete-result-${index}`}
      >
        <View style={styles.icon}>
          <SearchMuted />
        </View>
        <Text textStyle="body16" numberOfLines={1} style={styles.text} testID={`autocomplete-text-${index}`}>
          {readHighlights(suggestion).map(({text, isMatch}, part) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the parts of a text are never reordered
            <Text key={part} textStyle="body16" style={isMatch && styles.match}>
              {text}
            </Text>
          ))}
        </Text>
      </TouchableOpacity>
    ))}
  </View>
)

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', minHeight: 40, marginHorizontal: 20},
  divided: {borderTopWidth: 1, borderTopColor: colors.Divider},
  icon: {width: 25, height: 24, marginRight: 12},
  text: {flex: 1},
  match: {fontFamily: DEFAULT_FONT.FONT_700},
})
