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
import {openList, updateProgressInPushedLists} from './pushedLists'
import {useDownloadsTemplate, useHomeTemplate, useShowsTemplate} from './tabs'

onSignOut({
  name: 'head unit',
  end() {
    if (CarPlay.connected) emptyHeadUnit()
  },
})

/** Renders the user's tabs and lists on CarPlay while it is connected. */
export function CarPlayRoot() {
  const dispatch = useAppDispatch()
  const home = useHomeTemplate()
  const shows = useShowsTemplate()
  const downloads = useDownloadsTemplate()

  // A layout effect, since CarPlay only accepts updates of templates that it already knows.
  useLayoutEffect(() => {
    trackEvent(EVENTS.CARPLAY_LOADING, {screen_name: CARPLAY_SCREEN})
    if (appStore.getState().carplay.alertTemplateDisplayed) {
      CarPlay.dismissTemplate()
      dispatch(setAlertTemplateDisplayed(false))
    }
    const templates = [home, shows, downloads].map(({template}) => template)
    CarPlay.setRootTemplate(new TabBarTemplate({id: 'cproot', title: 'CarPlay Root', templates}))
  }, [dispatch, home, shows, downloads])

  // Offline the pushed lists could not load anything, so go back to the tabs. The now-playing screen stays.
  const mustLeave = useAppSelector(state => isOffline(state) && state.screen.currentCarPlayScreen !== CARPLAY_SCREEN_NOW_PLAYING)
  useEffect(() => {
    if (mustLeave) CarPlay.popToRootTemplate()
  }, [mustLeave])

  const progress = useAppSelector(state => state.carplay.episodeDataForRefetch)
  const updateProgress = useEffectEvent((episodeID: string, percentageCompleted: number) => {
    updateProgressInPushedLists(episodeID, percentageCompleted)
    home.updateProgress(episodeID, percentageCompleted)
  })
  useEffect(() => {
    if (!progress) return
    updateProgress(progress.episodeID, progress.percentageCompleted)
    dispatch(setEpisodeDataForCarplayRefetch(null))
  }, [dispatch, progress])

  useNowPlayingButtons(openPlayingShow)
  return null
}

function openPlayingShow() {
  const episode = appStore.getState().audioPlayer.currentEpisode
  if (!episode?.series) return
  const toItem = (series: Series) => generateSeriesItem(getViewer(appStore.getState()), series)
  // The episode of a mix may come without `seasonCount`, which decides which list is opened.
  const isPartial = episode.series.seasonCount == null
  const readShow = async () => {
    const complete = await fetchEpisode({episodeID: episode.id, fetchPolicy: 'cache-first'})
    return complete?.series ? toItem(complete.series) : null
  }
  openList(toItem(episode.series), {isOverPlayer: true, readItem: isPartial ? readShow : undefined})
}
