import {type NavigationProp, useNavigation} from '@react-navigation/native'
import {useEffect, useMemo, useState} from 'react'
import {type SCREEN_SHOW, type ScreenParams, type ShowParams, TAB_EPISODES} from '#/data/screens'
import {useListeningHistoryCloud} from './episodes/progress'
import {chooseCuratedMix, chooseSeason, getCuratedMixes, getShownTab, getTabs} from './showState'
import {useExtras, useShowRecord} from './useShow'

/** A show with the season, playlist and tab that the user or the route has selected. */
export function useShowChoices({seriesID, params}: {seriesID?: string; params: ShowParams}) {
  const {setParams} = useNavigation<NavigationProp<ScreenParams, typeof SCREEN_SHOW>>()

  // The route holds the selected season. Keep the last one if new parameters have none.
  const [seasonID, setSeasonID] = useState(params.selectedSeason)
  if (params.selectedSeason && params.selectedSeason !== seasonID) setSeasonID(params.selectedSeason)
  const [mixID, selectCuratedMix] = useState(params.curatedMixId)
  const [pressed, setPressed] = useState<{tab: number; insteadOf?: number}>()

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
  const pressedTab = pressed && pressed.insteadOf === params.defaultTabIndex ? pressed.tab : undefined
  return {
    ...record,
    ...extras,
    listeningHistoryCloud,
    selectedSeason,
    selectSeason,
    curatedMixes,
    selectedCuratedMix: chooseCuratedMix(curatedMixes, mixID),
    selectCuratedMix,
    tabs: getTabs({series, extrasEpisodes: extras.extrasEpisodes}),
    tab: getShownTab({pressedTab, defaultTabIndex: params.defaultTabIndex, series, ...extras}),
    /** The requested tab, even if it is empty and `tab` is another one. */
    chosenTab: pressedTab ?? params.defaultTabIndex ?? TAB_EPISODES,
    /** Applies until the route selects another tab. */
    selectTab: (tab: number) => setPressed({tab, insteadOf: params.defaultTabIndex}),
  }
}
