// What the catalogue holds. A record carries the scalar and asset fields of the schema's type of the same name, and ids where the schema
// has connections. Counts, lists and everything that depends on the listener are computed when they are asked for.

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
   * The id under which progress is recorded. It differs from `id` where the episode took the place of a former one: a history entry that
   * still names the former id has no `episode`, and this one among its `oldEpisodes`.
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
  /** The genre ids joined by commas. */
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
  /** In playing order. An id without an episode is an entry whose `episode` is null. */
  episodeIDs: string[]
}

/** A card's or a row's content: exactly one of the four, or none. */
export type Content = {seriesID?: string; seasonID?: string; episodeID?: string; curatedMixID?: string}

/** Rows and items stand in stored order; the client sorts by `order`. */
export type Screen = {type: string; rows: ScreenRow[]}
export type ScreenRow = {
  id: string
  order: number
  active: 0 | 1
  /** Its id is what a dynamic row's content is asked by. */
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

/** Everything that the seed's source files describe, ready to be asked. */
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
  /** What a dynamic row shows, by the id it is asked by, in order. */
  dynamicCollections: Map<string, Content[]>
}

/** A listener as the database holds one when it is new. */
export type SeedUser = {
  id: string
  email: string
  name: string
  attributes: {birthdate?: string; gender?: string; phone_number?: string}
  /** null: signs in through a provider only. */
  password: string | null
  entitlement: 'free' | 'brimolaPlus'
  signUpProvider: 'COGNITO' | 'Google'
  mustResetPassword: boolean
  deletion: 'deleting' | null
  identities: {provider: 'Google' | 'SignInWithApple' | 'LoginWithAmazon'; externalID: string; usedForSignUp: boolean}[]
  follows: {seriesID: string; status: 'active' | 'inactive'}[]
  /** Newest first. An id without an episode belongs to one that was replaced. */
  history: {episodeID: string; seriesID: string; percentageCompleted: number}[]
  /** The year in review; null: there is none. */
  statistics: Partial<UserStatistics> | null
}
export type UserStatistics = {
  /** Whoever asks for another year gets nothing. null: any year may be asked for. */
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
