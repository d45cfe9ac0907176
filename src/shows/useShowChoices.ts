import {type NavigationProp, useNavigation} from '@react-navigation/native'
import {useEffect, useMemo, useState} from 'react'
import {type SCREEN_SHOW, type ScreenParams, type ShowRouteParams, TAB_EPISODES} from '#/data/screens'
import {useListeningHistoryCloud} from './episodes/progress'
import {chooseCuratedMix, chooseSeason, getCuratedMixes, getShownTab, getTabs} from './showState'
import {useExtras, useShowRecord} from './useShow'

/** The latest route parameters with one of these names. Parameters without them, such as those of "Go to Show", keep what is selected. */
function useLatestWith(params: ShowRouteParams, ...names: (keyof ShowRouteParams)[]): ShowRouteParams {
  const [latest, setLatest] = useState(params)
  if (params !== latest && names.some(name => params[name] != null)) setLatest(params)
  return latest
}

/** A show with the selected season, playlist and tab. These are route parameters, so that a link can change them while the show is open. */
export function useShowChoices({seriesID, params}: {seriesID?: string; params: ShowRouteParams}) {
  const {setParams} = useNavigation<NavigationProp<ScreenParams, typeof SCREEN_SHOW>>()
  const {pressedTab, defaultTabIndex} = useLatestWith(params, 'pressedTab', 'defaultTabIndex')
  const {selectedSeason: seasonID} = useLatestWith(params, 'selectedSeason')
  const {curatedMixId: mixID} = useLatestWith(params, 'curatedMixId')

  const record = useShowRecord({seriesID, selectedSeason: seasonID})
  const {series} = record
  const extras = useExtras(seriesID)
  const listeningHistoryCloud = useListeningHistoryCloud({seriesID})

  const selectedSeason = chooseSeason({series, seasonID})
  const selectSeason = (id: string) => setParams({selectedSeason: id})
  useEffect(() => {
    if (selectedSeason && selectedSeason.id !== params.selectedSeason) setParams({selectedSeason: selectedSeason.id})
  }, [selectedSeason, params.selectedSeason, setParams])

  const curatedMixes = useMemo(() => getCuratedMixes(series), [series])
  return {
    ...record,
    ...extras,
    listeningHistoryCloud,
    selectedSeason,
    selectSeason,
    curatedMixes,
    selectedCuratedMix: chooseCuratedMix(curatedMixes, mixID),
    selectCuratedMix: (id: string) => setParams({curatedMixId: id}),
    tabs: getTabs({series, extrasEpisodes: extras.extrasEpisodes}),
    tab: getShownTab({pressedTab, defaultTabIndex, series, ...extras}),
    /** The requested tab, even if it is empty and `tab` is another one. */
    chosenTab: pressedTab ?? defaultTabIndex ?? TAB_EPISODES,
    selectTab: (tab: number) => setParams({pressedTab: tab}),
  }
}
