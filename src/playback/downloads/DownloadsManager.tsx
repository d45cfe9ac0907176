import {useEffect} from 'react'
import {useNonInitialEffect} from '#/core/hooks/useNonInitialEffect'
import {error, errorText, trace, warn} from '#/core/logger/logger'
import {getUserId} from '#/data/session/currentUser'
import {useAppDispatch, useAppSelector} from '#/data/store/hooks'
import {phone} from '#/platform/phone/phone'
import {getDownloadedEpisodes, openDownloads, pauseEngine, resumeEngine} from './commands'
import * as engine from './engine'
import {handleEngineEvent} from './engineEvents'
import {useNewReleases} from './useNewReleases'

const SUBSCRIBER = 'DownloadManager'

async function identifyDevice() {
  try {
    const nickname = await engine.updateUserNickname(' ')
    const userId = getUserId()
    if (!userId) return
    const deviceId = await engine.updateExternalDeviceID(userId)
    trace(`Setting nickname result : ${nickname}, Setting external device ID result : ${deviceId}`)
  } catch (failure) {
    error('setPentheraUserIdentifiers', {error: errorText(failure)})
  }
}

const logBackplaneDevice = () =>
  engine.getBackplaneDeviceID().then(
    id => trace(`Penthera Backplane Device ID : ${id}`),
    () => undefined, // only needed for the log
  )

const logWarning = (step: string) => (failure: unknown) => warn(step, {error: errorText(failure)})

/** Connects the download engine to the app's state while a user is signed in. Renders nothing. */
export function DownloadsManager() {
  const dispatch = useAppDispatch()
  const appState = useAppSelector(state => state.screen.appState)
  const adOptOut = useAppSelector(state => Boolean(state.settings.settings.adOptOut))
  const maxHttpConn = useAppSelector(state => state.config.video.maxHttpConn)
  const taskRefillSize = useAppSelector(state => state.config.video.taskRefillSize)
  const taskRefillLimit = useAppSelector(state => state.config.video.taskRefillLimit)

  useNewReleases()

  useEffect(() => {
    trace('[DownloadsManager] Initial Get Downloaded Episodes')
    void dispatch(openDownloads())
  }, [dispatch])

  useEffect(() => {
    void identifyDevice()
    void logBackplaneDevice()
    engine.onResume()
    engine.subscribeToAllDownloadEvents({id: SUBSCRIBER, callback: event => dispatch(handleEngineEvent(event))})
    return () => engine.unsubscribeFromAllDownloadEvents(SUBSCRIBER)
  }, [dispatch])

  useEffect(() => {
    if (phone.os !== 'android') return
    if (appState === 'background') dispatch(pauseEngine())
    if (appState === 'active') dispatch(resumeEngine())
  }, [dispatch, appState])

  useNonInitialEffect(() => {
    if (appState === 'active') void dispatch(getDownloadedEpisodes(true))
  }, [dispatch, appState])

  useEffect(() => {
    trace(`Setting AdConsent ${adOptOut} via Penthera.setAdConsent`)
    engine.setAdConsent(adOptOut).catch(logWarning('setAdConsent'))
  }, [adOptOut])

  useEffect(() => {
    trace(`Setting downloadRateLimits with ${maxHttpConn}/${taskRefillSize}/${taskRefillLimit} via Penthera.setDownloadRateLimits`)
    engine.setDownloadRateLimits(maxHttpConn, taskRefillSize, taskRefillLimit).catch(logWarning('setDownloadRateLimits'))
  }, [maxHttpConn, taskRefillSize, taskRefillLimit])

  return null
}
