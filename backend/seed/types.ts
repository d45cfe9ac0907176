// The records of the catalogue. They have the scalar and asset fields of the GraphQL types of the same names, and ids in place of connections.
// Resolvers compute counts, lists and everything that depends on the user.

export type ImageAsset = {url: string; width: number | null; height: number | null; source: 'rss' | 'hosted' | 'partner' | 'mux'; style: AssetStyle | null}
export type AssetStyle = 'episodeCinemagraph' | 'seasonCinemagraph' | 'seriesCinemagraph' | 'episodeImage' | 'seasonImage' | 'seriesImage'
export type TypedUrl = {url: string; contentType: string}
export type MediaAsset = {
  url: {url: string; contentType: string; featureName: 'atmos' | 'video' | null; style: AssetStyle | null}
  resolution: 'standard' | 'high'
}
export type EpisodeType = 'full' | 'bonus' | 'trailer'

export type Episode = {
  id: string
  seriesID: string
  /** "0" in a show without seasons. */
  seasonID: string
  seasonNumber: number | null
  /**
   * The id under which progress is saved. It differs from `id` when the episode replaced a former one. A history entry with the former id then
   * has no `episode`, but this one in its `oldEpisodes`.
   */
  historyEpisodeId: string
  title: string
  titleRaw: string
  slug: string
  description: string
  descriptionPlus: string
  duration: number
  durationPlus: number
  publishDate: string | null
  publishDatePlus: string | null
  releaseDate: string
  episodeNumber: number | null
  episodeType: EpisodeType
  explicit: boolean
  childFriendly: boolean
  images: ImageAsset[]
  cinemagraphs: TypedUrl[]
  media: MediaAsset[]
  mediaPlus: MediaAsset[]
  mediaFeatureKeywords: ('atmos' | 'video')[]
  guid: string
  sourceGuid: string
  sourceGuidPlus: string
  keywords: string[]
  latestMonthlyPopularity: number
  isV2EpisodeId: boolean
  episodeOrderingKey: string
  createdAt: string
  updatedAt: string
}

export type Season = {
  id: string
  seriesID: string
  seasonNumber: number
  title: string
  description: string
  descriptionPlus: string
  images: ImageAsset[]
  cinemagraphs: TypedUrl[]
}

export type Popularity = {
  id: string
  allTime: number
  daily: number
  weekly: number
  monthly: number
  sourceSeriesID: string
  createdAt: string
  updatedAt: string
}

export type Series = {
  id: string
  title: string
  slug: string
  description: string
  descriptionPlus: string
  images: ImageAsset[]
  cinemagraphs: TypedUrl[]
  videoTrailers: TypedUrl[]
  genreIDs: string[]
  hostIDs: string[]
  /** The genre ids, separated by commas. */
  genreKeywords: string
  mediaFeatureKeywords: ('atmos' | 'video')[]
  keywords: string[]
  networkKeywords: string[]
  genreExternal: string[]
  order: 'serialized' | 'non_serialized'
  seasonality: 'always_on' | 'mini_series'
  frequency: 'daily' | 'weekly' | 'limited' | 'seasonal'
  exclusive: boolean
  exclusiveSeasons: boolean
  exclusiveEarlyAccessEpisodes: boolean
  exclusiveBonusEpisodes: boolean
  adFreeEpisodesAvailable: boolean
  explicit: boolean
  childFriendly: boolean
  /** An episode's number, not its id. */
  featuredEpisode: string | null
  /** A season's number, not its id. */
  featuredSeason: string | null
  seriesPopularityId: string
  latestMonthlyPopularity: number
  latestMonthlyPopularityGB: number
  latestDailyPopularityUS: number
  latestDailyPopularityGB: number
  popularity: Popularity
  popularityGB: Popularity
  language: string
  markets: string[]
  plusFeedId: string
  spotifyShowId: string | null
  seriesType: 'Podcast' | 'Product Tie in'
  relatedSeries: string[]
  relatedSeriesLastUpdated: string
  createdAt: string
  updatedAt: string
}

export type Genre = {id: string; name: string; description: string; createdAt: string; updatedAt: string}
export type Host = {id: string; name: string; bio: string; portrait: ImageAsset[]; socialLinks: {url: string; platform: 'facebook' | 'instagram' | 'twitter'}[]}

export type CuratedMix = {
  id: string
  title: string
  description: string
  images: ImageAsset[]
  /** In playback order. For an unknown id, the entry's `episode` is null. */
  episodeIDs: string[]
}

/** The content of a card: at most one of these ids. */
export type Content = {seriesID?: string; seasonID?: string; episodeID?: string; curatedMixID?: string}

/** Rows and items are not sorted; the client sorts them by `order`. */
export type Screen = {type: string; rows: ScreenRow[]}
export type ScreenRow = {
  id: string
  order: number
  active: 0 | 1
  /** Dynamic rows fetch their content by the collection's id. */
  collection: {id: string; label: string; type: string; items: ScreenItem[]}
}
export type ScreenItem = Content & {
  id: string
  order: number
  active: 0 | 1
  tab: 'extras' | null
  header: string | null
  marketingTag: string | null
  ctaLabel: string | null
  exclusiveSeason: boolean
  images: ImageAsset[]
  action: {actionType: string; destination: string; metadata: string} | null
}

export type DiscoveryScreen = {
  id: string
  title: string
  description: string
  status: 'published' | 'draft'
  order: number | null
  coverImageUrl: string | null
  coverImageInternalUrl: string | null
  imageUrl: string | null
  imageInternalUrl: string | null
  rows: DiscoveryRow[]
}
export type DiscoveryRow = {
  id: string
  title: string
  order: number | null
  rowType: 'ROW' | 'LIST'
  logicType: 'EDITORIAL' | 'DYNAMIC'
  indexType: 'SHOWS' | 'EPISODES' | 'SEASONS'
  shouldDisplayRanking: boolean
  dynamicContentCollectionConfId: string | null
  items: (Content & {id: string})[]
}

/** The whole catalogue, by id. */
export type CatalogueData = {
  series: Map<string, Series>
  seasons: Map<string, Season>
  episodes: Map<string, Episode>
  mixes: Map<string, CuratedMix>
  hosts: Map<string, Host>
  genres: Map<string, Genre>
  /** By type: "home", "home-kids", ... */
  screens: Map<string, Screen>
  discoveryScreens: Map<string, DiscoveryScreen>
  /** The content of dynamic rows, by collection id. */
  dynamicCollections: Map<string, Content[]>
}

/** A seeded account with its initial records. */
export type SeedUser = {
  id: string
  email: string
  name: string
  attributes: {birthdate?: string; gender?: string; phone_number?: string}
  /** Null for an account that can only sign in with a provider. */
  password: string | null
  entitlement: 'free' | 'brimolaPlus'
  signUpProvider: 'COGNITO' | 'Google'
  mustResetPassword: boolean
  deletion: 'deleting' | null
  identities: {provider: 'Google' | 'SignInWithApple' | 'LoginWithAmazon'; externalID: string; usedForSignUp: boolean}[]
  follows: {seriesID: string; status: 'active' | 'inactive'}[]
  /** Newest first. Ids without an episode belong to replaced episodes. */
  history: {episodeID: string; seriesID: string; percentageCompleted: number}[]
  /** The year in review, if any. */
  statistics: Partial<UserStatistics> | null
}
export type UserStatistics = {
  /** Requests for another year return nothing. Null matches any year. */
  year: number | null
  totalMinutesListened: number
  totalEpisodesCompleted: number
  mostActiveListeningTimeOfDay: string | null
  /** A genre's name. */
  mostListenedGenre: string | null
  firstShowID: string | null
  /** Most listened first. */
  topShowIDs: string[]
}
