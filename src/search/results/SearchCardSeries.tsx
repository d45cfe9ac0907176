import {memo, useContext} from 'react'
import {EVENTS} from '#/data/analytics/events'
import {QUERY_ID_TYPE, setAnalyticsNavigatedToShowPageFrom} from '#/data/analytics/origin'
import {getShowTypes} from '#/data/analytics/playerAttributes'
import {trackEvent} from '#/data/analytics/track'
import {getSeriesImage} from '#/data/content/artwork'
import {getSearchCardDescription} from '#/data/content/displayTexts'
import {ITEM_TYPES} from '#/data/content/media'
import {SCREEN_SHOW} from '#/data/screens'
import {putSearchHistory} from '#/data/search/searchHistory'
import {useAppDispatch} from '#/data/store/hooks'
import {useIsEntitled} from '#/data/store/useIsEntitled'
import {BadgeRow} from '#/design/episode/BadgeRow'
import {PromoBadge} from '#/design/episode/PromoBadge'
import {Text} from '#/design/Text'
import {DeeplinkContext} from '#/navigation/links/contexts'
import {useBrimolaNavigation} from '#/navigation/useBrimolaNavigation'
import {type ContentPageResult, getSearchResultSeriesId, type SeasonResult, type SeriesResult} from '../records'
import {Description, IMAGE_WIDTH, ResultRow} from './ResultRow'

type ShowItem = SeriesResult | SeasonResult | ContentPageResult

export const SearchCardSeries = memo(({item}: {item?: ShowItem}) => (item ? <ShowCard item={item} /> : null))

/** The card of a show, a season or an editorial page. */
function ShowCard({item}: {item: ShowItem}) {
  const {objectType, title, genres, explicit, seasonID, queryID} = item
  const dispatch = useAppDispatch()
  const {navigate} = useBrimolaNavigation()
  const {saveDeepLink} = useContext(DeeplinkContext)
  const isEntitled = useIsEntitled()

  const seriesID = getSearchResultSeriesId(item)
  const resultType = objectType ?? ITEM_TYPES.SERIES
  const series = {...item, id: seriesID ?? ''} as Omit<SeriesResult, 'objectType'>
  const image = getSeriesImage({series, width: IMAGE_WIDTH})
  const category = genres?.items?.[0]?.genre?.name

  const open = () => {
    const showTypes = getShowTypes(genres)
    trackEvent(
      EVENTS.SEARCH_RESULTS_SELECTED,
      {screen_name: 'Search', series_title: title, search_result_type: resultType, show_types: showTypes, series_id: seriesID, season_id: seasonID},
      objectType === ITEM_TYPES.SERIES ? QUERY_ID_TYPE.SERIES : QUERY_ID_TYPE.SEASON,
    )
    const deeplinkPath = 'location' in item && item.location?.screen
    if (deeplinkPath) return saveDeepLink({deeplinkPath})
    dispatch(putSearchHistory({resultType, id: seriesID ?? '', seasonID, title: title ?? '', image, showTypes, queryID}))
    setAnalyticsNavigatedToShowPageFrom(objectType)
    navigate(SCREEN_SHOW, {seriesID, selectedSeason: seasonID})
  }

  return (
    <ResultRow
      title={title}
      titleTestID="search-result-title"
      image={image}
      imageTestID="search-result-image"
      above={
        <>
          <PromoBadge series={series} shortBadge />
          {category && (
            <Text textStyle="bodyMuted12" maxFontSizeMultiplier={1.25}>
              {category}
            </Text>
          )}
        </>
      }
      onPress={open}
      testID="series-result"
    >
      <BadgeRow explicit={explicit} />
      <Description html={getSearchCardDescription({item, isEntitled})} numberOfLines={3} testID="search-result-description" />
    </ResultRow>
  )
}
