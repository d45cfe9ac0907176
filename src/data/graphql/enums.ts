// The enumerations of the GraphQL API. Every value is the text of its name, as records and variables carry it.
const enumeration = <Name extends string>(...names: Name[]) => Object.fromEntries(names.map(name => [name, name])) as {readonly [Member in Name]: Member}

export const EpisodeType = enumeration('bonus', 'full', 'trailer')
export const AssetStyle = enumeration('episodeCinemagraph', 'seasonCinemagraph', 'seriesCinemagraph', 'episodeImage', 'seasonImage', 'seriesImage')
export const AssetDataSource = enumeration('rss', 'hosted', 'partner', 'mux')
export const SecureHost = enumeration('brimola', 'audioHost')
export const MediaResolution = enumeration('standard', 'high')
export const FavoriteStatus = enumeration('active', 'inactive')
export const Frequency = enumeration('daily', 'weekly', 'limited', 'seasonal')
export const Order = enumeration('serialized', 'non_serialized')
export const Seasonality = enumeration('always_on', 'mini_series')
export const EpisodeReleaseType = enumeration('brimolaPlus', 'free')
export const SocialPlatform = enumeration('facebook', 'instagram', 'twitter')
export const ContentCollectionType = enumeration(
  'homeScreen_continueListening',
  'homeScreen_dynamicContent',
  'homeScreen_showRecommendationsByGenre',
  'homeScreen_featuredShows',
  'homeScreen_hero',
  'homeScreen_mixedContent',
  'homeScreen_moreLikeThis',
  'homeScreen_newEpisodes',
  'homeScreen_allSeries',
  'homeScreen_inlinePromo',
  'series_bestOfEpisodes',
  'screen_continueListening',
  'screen_showRecommendationsByGenre',
  'screen_featuredShows',
  'screen_hero',
  'screen_mixedContent',
  'screen_moreLikeThis',
  'screen_newEpisodes',
  'screen_allSeries',
  'screen_inlinePromo',
  'screen_dynamicContent',
)
export const CustomerEntitlement = enumeration('brimolaPlus', 'free')
export const ContentCollectionItemActionType = enumeration(
  'endcard_genre',
  'endcard_home',
  'endcard_series',
  'endcard_url',
  'promo_episode',
  'promo_series',
  'promo_url',
  'hero_media_free',
  'hero_media_plus',
)
export const AccountDeletionRequestCognitoStatus = enumeration('active', 'disabled', 'deleted', 'not_found')
export const AccountDeletionSource = enumeration('web', 'ios', 'android', 'cms', 'roku', 'fireTv', 'tvOs')
export const IdentityProvider = enumeration('COGNITO', 'Facebook', 'Google', 'LoginWithAmazon', 'SignInWithApple')
export const LinkFederatedIdentityResponseStatus = enumeration('LINKED', 'ALREADY_LINKED', 'ALREADY_LINKED_TO_OTHER')
export const ModelAttributeTypes = enumeration('binary', 'binarySet', 'bool', 'list', 'map', 'number', 'numberSet', 'string', 'stringSet', '_null')
export const NewEpisodeAlertStatus = enumeration('active', 'inactive')
export const ModelSortDirection = enumeration('ASC', 'DESC')
export const SearchableSortDirection = enumeration('asc', 'desc')
export const SearchableEpisodeSortableFields = enumeration(
  'id',
  'description',
  'descriptionPlus',
  'duration',
  'durationPlus',
  'episodeNumber',
  'episodeTypeString',
  'publishDate',
  'publishDatePlus',
  'releaseDate',
  'seasonID',
  'seriesID',
  'title',
  'titleRaw',
  'sourceGuid',
  'sourceGuidPlus',
  'keywords',
  'slug',
  'episodeOrderingKey',
)
export const SearchableSeriesSortableFields = enumeration(
  'id',
  'adFreeEpisodesAvailable',
  'description',
  'descriptionPlus',
  'curatedMixCount',
  'episodeCount',
  'episodeCountFull',
  'episodeCountBonus',
  'episodeCountTrailer',
  'episodeCountStandard',
  'episodeCountStandardFull',
  'episodeCountStandardBonus',
  'episodeCountStandardTrailer',
  'episodeCountPlus',
  'episodeCountPlusFull',
  'episodeCountPlusBonus',
  'episodeCountPlusTrailer',
  'exclusive',
  'exclusiveSeasons',
  'exclusiveEarlyAccessEpisodes',
  'exclusiveBonusEpisodes',
  'featuredEpisode',
  'featuredSeason',
  'seasonCount',
  'slug',
  'seriesPopularityId',
  'title',
  'keywords',
  'genreKeywords',
  'genreExternal',
  'networkKeywords',
  'mediaFeatureKeywords',
  'latestEpisodeReleaseDate',
  'explicit',
  'latestMonthlyPopularity',
  'latestMonthlyPopularityGB',
  'latestDailyPopularityUS',
  'latestDailyPopularityGB',
  'language',
  'childFriendly',
  'markets',
  'plusFeedId',
  'spotifyShowId',
  'seriesType',
  'relatedSeries',
  'relatedSeriesLastUpdated',
)
export const FederatedTokenSignInStatus = enumeration('NEW_USER', 'EXISTING_USER', 'EMAIL_ALREADY_EXISTS')
export const DiscoveryScreenRowType = enumeration('ROW', 'LIST')
export const DiscoveryScreenLogicType = enumeration('EDITORIAL', 'DYNAMIC')
export const DiscoveryScreenIndexType = enumeration('SHOWS', 'EPISODES', 'SEASONS')
export const LocaleMatchType = enumeration('FILTER', 'PREFER')
export const ContentObjectType = enumeration('EPISODE', 'SEASON', 'SERIES', 'CURATEDMIX')
export const FrequencyType = enumeration('DAILY', 'LIMITED', 'SEASONAL', 'WEEKLY')
export const ResultMixingModeType = enumeration('DEFAULT', 'INTERLEAVE')
