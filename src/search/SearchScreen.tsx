import {useCallback, useEffect, useEffectEvent, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {BottomTabBlurUnderlay} from '#/catalogue/BottomTabBlurUnderlay'
import {useFooterHeight} from '#/catalogue/footerHeight'
import {trace} from '#/core/logger/logger'
import {isKidsMode} from '#/data/content/appMode'
import {SCREEN_SEARCH, type ScreenProps} from '#/data/screens'
import {useAppSelector} from '#/data/store/hooks'
import {colors} from '#/design/tokens/colors'
import {useFieldMargin} from '#/design/widgets/headerMargin'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {DiscoveryGrid} from './discovery/DiscoveryGrid'
import {areSuggestionsOff, chooseSuggestionIndex} from './indices'
import {Layer} from './Layer'
import {Results} from './Results'
import {SearchCards} from './SearchCards'
import {SearchInput} from './SearchInput'
import type {Suggestion} from './suggestions'
import {useSearch} from './useSearch'

const CARDS_MARGIN = 20

/** The search tab: search, and editorial collections to browse. */
export function SearchScreen({route: {params}}: ScreenProps<typeof SCREEN_SEARCH>) {
  useCurrentScreen(SCREEN_SEARCH)
  const appMode = useAppSelector(state => state.appMode)
  const autocomplete = useAppSelector(state => state.config.autocomplete)
  const suggestionIndex = chooseSuggestionIndex(autocomplete, appMode.mode)
  const hasNoSuggestions = areSuggestionsOff(autocomplete, appMode)
  useEffect(() => {
    if (hasNoSuggestions) trace(`Disabling autocomplete for mode: ${appMode.mode}`)
    trace(`Setting autocomplete index: ${suggestionIndex}`)
  }, [hasNoSuggestions, suggestionIndex, appMode.mode])
  // Kids mode has no collections.
  const isForKids = isKidsMode(appMode)

  const [query, setQuery] = useState('')
  const [suggestions, setSuggestions] = useState<Suggestion[]>([])
  const [isDiscoveryShown, setDiscoveryShown] = useState(true)
  const {submit, end, ...search} = useSearch()

  const focus = () => {
    setDiscoveryShown(false)
    end()
  }
  const reset = () => {
    setDiscoveryShown(true)
    // Outside kids mode the results fade out first, and `clearResults` removes them afterwards.
    end(!isForKids)
  }

  const searchFor = (text: string) => {
    setQuery(text)
    setDiscoveryShown(false)
    void submit(text)
  }
  const searchFromLink = useEffectEvent(searchFor)
  // Each link has a new `params` object, so opening the same link twice searches again.
  useEffect(() => {
    if (params?.searchparams) searchFromLink(params.searchparams)
  }, [params])

  const results = (
    <Results
      {...search}
      defaultTabIndex={params?.defaultTabIndex}
      suggestions={suggestions}
      onSelectSuggestion={text => {
        searchFor(text)
        Keyboard.dismiss()
      }}
    />
  )
  const paddingTop = useFieldMargin()
  const footerHeight = useFooterHeight()
  const clearResults = useCallback(() => end(), [end])
  return (
    <View style={[styles.screen, {paddingTop}]}>
      <SearchInput
        value={query}
        onChangeText={setQuery}
        onSubmitSearch={text => void submit(text)}
        resetDisplay={reset}
        onFocused={focus}
        setAutocompleteData={setSuggestions}
        autocompleteIndex={suggestionIndex}
        autocompleteDisabled={hasNoSuggestions}
        autocompleteHitsPerPage={autocomplete.hits_per_page}
      />
      {isForKids ? (
        <>
          <View style={styles.body}>{results}</View>
          {isDiscoveryShown && <SearchCards bottomMargin={CARDS_MARGIN + footerHeight} />}
        </>
      ) : (
        <View style={styles.body}>
          <Layer isShown={!isDiscoveryShown} onHidden={clearResults}>
            {results}
          </Layer>
          <Layer isShown={isDiscoveryShown}>
            <DiscoveryGrid />
          </Layer>
        </View>
      )}
      <BottomTabBlurUnderlay />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {flex: 1, backgroundColor: colors.PrimaryBackground},
  body: {flex: 1},
})
