import {useEffect, useEffectEvent, useLayoutEffect} from 'react'
import {EVENTS} from '#/data/analytics/events'
import {trackEvent} from '#/data/analytics/track'
import {fetchEpisode} from '#/data/api/episodes'
import type {Series} from '#/data/content/records'
import {onSignOut} from '#/data/session/signOutHooks'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {isOffline} from '#/data/store/selectors'
import {setAlertTemplateDisplayed, setEpisodeDataForCarplayRefetch} from '#/data/store/slices/carplay'
import {appStore} from '#/data/store/store'
import {CarPlay, TabBarTemplate} from '#/platform/carplay/carplay'
import {generateSeriesItem, getViewer} from '../items'
import {CARPLAY_SCREEN, CARPLAY_SCREEN_NOW_PLAYING} from '../vocabulary'
import {emptyHeadUnit} from './connection'
import {useNowPlayingButtons} from './nowPlaying'
import {noteProgressInPushedLists, openList} from './pushedLists'
import {useDownloadsTemplate, useHomeTemplate, useShowsTemplate} from './tabs'

onSignOut({
  name: 'head unit',
  end() {
    if (CarPlay.connected) emptyHeadUnit()
  },
})

/** What a listener's head unit shows, for as long as it is connected. */
export function CarPlayRoot() {
  const dispatch = useAppDispatch()
  const home = useHomeTemplate()
  const shows = useShowsTemplate()
  const downloads = useDownloadsTemplate()

  // Before the tabs have anything to say: the head unit takes it for templates that it knows.
  useLayoutEffect(() => {
    trackEvent(EVENTS.CARPLAY_LOADING, {screen_name: CARPLAY_SCREEN})
    if (appStore.getState().carplay.alertTemplateDisplayed) {
      CarPlay.dismissTemplate()
      dispatch(setAlertTemplateDisplayed(false))
    }
    const templates = [home, shows, downloads].map(({template}) => template)
    CarPlay.setRootTemplate(new TabBarTemplate({id: 'cproot', title: 'CarPlay Root', templates}))
  }, [dispatch, home, shows, downloads])

  // The lists that lie over the tabs would have nothing behind their rows. What plays stays in view until the driver leaves it.
  const mustLeave = useAppSelector(state => isOffline(state) && state.screen.currentCarPlayScreen !== CARPLAY_SCREEN_NOW_PLAYING)
  useEffect(() => {
    if (mustLeave) CarPlay.popToRootTemplate()
  }, [mustLeave])

  const progress = useAppSelector(state => state.carplay.episodeDataForRefetch)
  const noteProgress = useEffectEvent((episodeID: string, percentageCompleted: number) => {
    noteProgressInPushedLists(episodeID, percentageCompleted)
    home.noteProgress(episodeID, percentageCompleted)
  })
  useEffect(() => {
    if (!progress) return
    noteProgress(progress.episodeID, progress.percentageCompleted)
    dispatch(setEpisodeDataForCarplayRefetch(null))
  }, [dispatch, progress])

  useNowPlayingButtons(openPlayingShow)
  return null
}

function openPlayingShow() {
  const episode = appStore.getState().audioPlayer.currentEpisode
  if (!episode?.series) return
  const toItem = (series: Series) => generateSeriesItem(getViewer(appStore.getState()), series)
  // The record of an episode that follows in a mix may not tell whether its show has seasons.
  const isPartial = episode.series.seasonCount == null
  const readShow = async () => {
    const whole = await fetchEpisode({episodeID: episode.id, fetchPolicy: 'cache-first'})
    return whole?.series ? toItem(whole.series) : null
  }
  openList(toItem(episode.series), {isOverPlayer: true, readItem: isPartial ? readShow : undefined})
}
