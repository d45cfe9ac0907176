import {useEffect, useEffectEvent, useMemo, useState} from 'react'
import {trace} from '#/core/logger/logger'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {useFollowedShows} from '../followedShows'
import type {CarItem} from '../items'
import {useCarHome} from '../useCarHome'
import {useDownloadItems} from '../useDownloadItems'
import {CARPLAY_SCREEN, type EmptyMessage, getEmptyMessage, NO_DOWNLOADS} from '../vocabulary'
import {type CarList, createCarList} from './carList'
import {forgetPushedLists, openItem} from './pushedLists'
import {CARPLAY_SCREEN_HOME, TABS} from './templates'

function useListTemplate({label, tabSymbol, ...tab}: (typeof TABS)[keyof typeof TABS], message?: EmptyMessage): CarList {
  const [list] = useState(() => createCarList({...tab, tab: {label, tabSymbol}, message, select: openItem, onAppear: forgetPushedLists}))
  return list
}

/** Keeps the current rows until there are newer ones, or the network is lost. */
function useServersRows(list: CarList, items: CarItem[] | null | undefined) {
  const isWithoutNetwork = useAppSelector(isOffline)
  const hasFailed = items === null
  const isLoading = items === undefined
  useEffect(() => {
    list.showMessage(getEmptyMessage({isOffline: isWithoutNetwork || hasFailed, isLoading}))
  }, [list, isWithoutNetwork, hasFailed, isLoading])
  useEffect(() => {
    if (isWithoutNetwork) list.show([])
    else if (items) list.show(items)
  }, [list, items, isWithoutNetwork])
}

/** Fetches the rows again each time the user returns to the tab. */
export function useHomeTemplate(): CarList {
  const list = useListTemplate(TABS.home)
  const {rows, refresh} = useCarHome()
  const filled = useMemo(() => (rows === null ? null : rows?.filter(({items}) => items?.length)), [rows])
  useServersRows(list, filled)
  const isAtHome = useAppSelector(state => state.screen.currentCarPlayScreen === CARPLAY_SCREEN_HOME)
  const onReturn = useEffectEvent(() => {
    if (rows) void refresh()
  })
  useEffect(() => {
    if (isAtHome) onReturn()
  }, [isAtHome])
  useEffect(() => {
    if (!rows) return
    trace('[CarPlay] - Fetch Complete')
    trackEvent(EVENTS.CARPLAY_LOADED, {screen_name: CARPLAY_SCREEN})
  }, [rows])
  return list
}

export function useShowsTemplate(): CarList {
  const list = useListTemplate(TABS.shows)
  useServersRows(list, useFollowedShows())
  return list
}

export function useDownloadsTemplate(): CarList {
  const list = useListTemplate(TABS.downloads, NO_DOWNLOADS)
  const items = useDownloadItems()
  useEffect(() => list.show(items), [list, items])
  return list
}
