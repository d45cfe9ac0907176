import {useCallback, useContext, useEffect, useMemo, useRef} from 'react'
import {fetchSeriesIdBySlug} from '#/data/api/series'
import {useAsyncData} from '#/data/hooks/useAsyncData'
import {SCREEN_SHOW, type ScreenProps} from '#/data/screens'
import {ToastContext} from '#/design/toasts/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {useCurrentScreen} from '#/navigation/useCurrentScreen'
import {ShowPage} from './ShowPage'
import {getSeriesID} from './showState'

/** The page of a show, which the route names by its id or slug. */
export function ShowScreen({route}: ScreenProps<typeof SCREEN_SHOW>) {
  useCurrentScreen(SCREEN_SHOW)
  const params = route.params ?? {}
  const {goBack} = useBrimolaNavigation()
  const {showToastNotification} = useContext(ToastContext)
  const hasReportedLoad = useRef(false)

  const onNotFound = useCallback(() => {
    showToastNotification({type: 'error', text: 'Sorry, that content is not available.', key: 'show-not-found'})
    goBack()
  }, [showToastNotification, goBack])

  const idFromRoute = getSeriesID(params.seriesID)
  const lookup = useSeriesIDFromSlug(idFromRoute ? null : params.slug)
  const seriesID = idFromRoute ?? lookup.seriesID
  const isNamed = (params.seriesID ?? params.slug) != null
  const isUnknown = !seriesID && (lookup.isUnknown || (isNamed && !params.slug))
  useEffect(() => {
    if (isUnknown) onNotFound()
  }, [isUnknown, onNotFound])

  if (!isNamed) return null
  return (
    // The key remounts the page for another show, and so drops stale responses of the previous one.
    <ShowPage
      key={idFromRoute ?? params.slug}
      seriesID={seriesID}
      params={params}
      retrySlug={lookup.retry}
      hasReportedLoad={hasReportedLoad}
      onNotFound={onNotFound}
    />
  )
}

function useSeriesIDFromSlug(slug?: string | null) {
  const request = useMemo(() => {
    if (!slug) return null
    return async () => {
      const seriesID = await fetchSeriesIdBySlug({slug})
      return seriesID === null ? null : {seriesID}
    }
  }, [slug])
  const {data, retry} = useAsyncData(request)
  return {seriesID: data?.seriesID, isUnknown: Boolean(data && !data.seriesID), retry: data === null ? retry : undefined}
}
