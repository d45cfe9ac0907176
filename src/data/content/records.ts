import type {QueryIdType} from '#/data/analytics/origin'

/** GraphQL documents select only some of the fields, and the server may return null for each except the id. */
type Selected<Fields> = {[Name in keyof Fields]?: Fields[Name] | null}

/** One page of any list in the API. `nextToken` requests the next page; only searches have a `total`. */
export type ModelConnection<Item> = {items?: Item[]; nextToken?: string | null; total?: number | null}

// ---- Artwork and media

export type ImageAsset = Selected<{
  url: string
  /** Pixels. */
  width: number
  height: number
  source: 'rss' | 'hosted' | 'partner' | 'mux'
  style: string
}>
export type CinemagraphAsset = Selected<{url: string; contentType: string}>
export type VideoTrailer = Selected<{url: string; contentType: string}>

export type MediaUrl = Selected<{
  url: string
  contentType: string
  /** Absent for plain audio, else "atmos" or "video". */
  featureName: string
  style: string
}>
export type MediaAsset = Selected<{url: MediaUrl; resolution: 'standard' | 'high'}>

// ---- Catalogue

export type EpisodeType = 'full' | 'trailer' | 'bonus'
export type SeriesOrder = 'serialized' | 'non_serialized'

export type Episode = {id: string} & Selected<{
  title: string
  titleRaw: string
  slug: string
  /** HTML, as is `descriptionPlus`. */
  description: string
  descriptionPlus: string
  /** In seconds, in the free feed. 0 if only plus users get the episode. */
  duration: number
  durationPlus: number
  publishDate: string
  publishDatePlus: string
  releaseDate: string
  /** Only in stored downloads and search results. */
  releaseDatePlus: string
  episodeNumber: number
  episodeType: EpisodeType
  episodeTypeString: string
  explicit: boolean
  childFriendly: boolean
  images: ImageAsset[]
  cinemagraphs: CinemagraphAsset[]
  /** Streams of the free feed. */
  media: MediaAsset[]
  /** Streams of the plus feed, Dolby Atmos and video among them. */
  mediaPlus: MediaAsset[]
  hasMedia: boolean
  hasMediaPlus: boolean
  mediaFeatureKeywords: string[]
  /** The id under which the user's progress is stored. */
  historyEpisodeId: string
  /** The user's own entries, newest first. */
  listeningHistory: ModelConnection<ListeningHistory>
  /** "0" in a show without seasons. */
  seasonID: string
  seriesID: string
  seasonNumber: number
  season: Season
  series: Series
  guid: string
  sourceGuid: string
  sourceGuidPlus: string
  keywords: string[]
  latestMonthlyPopularity: number
  isV2EpisodeId: boolean
  episodeOrderingKey: string
  createdAt: string
  updatedAt: string
}>

/** An episode in the player. */
export type PlayerEpisode = Episode & {
  /** The path of the small image that was stored with the download. */
  seriesSmallImage?: string | null
  /** Set if the user has opened the episode from a search. Analytics events then contain the query id. */
  includeQueryID?: boolean | QueryIdType
}

export type Season = {id: string} & Selected<{
  seasonNumber: number
  title: string
  description: string
  descriptionPlus: string
  images: ImageAsset[]
  cinemagraphs: CinemagraphAsset[]
  episodeCount: number
  episodeCountFull: number
  episodeCountBonus: number
  episodeCountTrailer: number
  seriesID: string
  series: Series
  episodes: ModelConnection<Episode>
}>

export type Series = {id: string} & Selected<{
  title: string
  slug: string
  description: string
  descriptionPlus: string
  images: ImageAsset[]
  cinemagraphs: CinemagraphAsset[]
  videoTrailers: VideoTrailer[]
  genres: ModelConnection<SeriesGenre>
  /** Genre ids, separated by commas. */
  genreKeywords: string
  mediaFeatureKeywords: string[]
  keywords: string[]
  networkKeywords: string[]
  genreExternal: string[]
  order: SeriesOrder
  seasonality: 'always_on' | 'mini_series'
  frequency: 'daily' | 'weekly' | 'limited' | 'seasonal'
  seasonCount: number
  curatedMixCount: number
  episodeCount: number
  episodeCountFull: number
  episodeCountBonus: number
  episodeCountTrailer: number
  episodeCountStandard: number
  episodeCountStandardFull: number
  episodeCountStandardBonus: number
  episodeCountStandardTrailer: number
  episodeCountPlus: number
  episodeCountPlusFull: number
  episodeCountPlusBonus: number
  episodeCountPlusTrailer: number
  exclusive: boolean
  exclusiveSeasons: boolean
  exclusiveEarlyAccessEpisodes: boolean
  exclusiveBonusEpisodes: boolean
  adFreeEpisodesAvailable: boolean
  explicit: boolean
  childFriendly: boolean
  /** The number of the episode or season, not its id. May be a string. */
  featuredEpisode: string | number
  featuredSeason: string | number
  hosts: ModelConnection<{host?: Host | null}>
  seasons: ModelConnection<Season>
  episodes: ModelConnection<Episode>
  episodeReleases: ModelConnection<{episode?: Episode | null}>
  /** Contains one item if the user follows this show. */
  favorites: ModelConnection<Favorite>
  curatedMix: ModelConnection<{curatedMix?: CuratedMix | null}>
  popularity: SeriesPopularity
  popularityGB: SeriesPopularity
  seriesPopularityId: string
  latestEpisodeReleaseDate: string
  latestMonthlyPopularity: number
  latestMonthlyPopularityGB: number
  latestDailyPopularityUS: number
  latestDailyPopularityGB: number
  language: string
  markets: string[]
  plusFeedId: string
  spotifyShowId: string
  seriesType: string
  relatedSeries: string[]
  relatedSeriesLastUpdated: string
  createdAt: string
  updatedAt: string
}>

export type SeriesPopularity = {id: string} & Selected<{
  allTime: number
  daily: number
  weekly: number
  monthly: number
  sourceSeriesID: string
  createdAt: string
  updatedAt: string
}>

export type Host = {id: string} & Selected<{
  name: string
  bio: string
  portrait: ImageAsset[]
  socialLinks: Selected<{url: string; platform: 'facebook' | 'instagram' | 'twitter'}>[]
}>

export type Genre = {id: string} & Selected<{
  name: string
  description: string
  createdAt: string
  updatedAt: string
  series: ModelConnection<SeriesGenre>
}>

export type SeriesGenre = Selected<{
  id: string
  seriesID: string
  genreID: string
  createdAt: string
  updatedAt: string
  genre: Genre
  series: Series
}>

/** An editorial playlist across shows. */
export type CuratedMix = {id: string} & Selected<{
  title: string
  description: string
  images: ImageAsset[]
  curatedMixEpisodes: ModelConnection<Selected<{id: string; episodeId: string; episode: Episode}>>
  curatedMixSeries: ModelConnection<Selected<{curatedMixId: string; seriesId: string; series: Series}>>
}>

// ---- Screens

/** A screen whose rows are defined by the server. */
export type Screen = Selected<{
  type: string
  contentCollections: ModelConnection<ScreenContentCollection>
}>
export type ScreenContentCollection = {id: string} & Selected<{order: number; contentCollection: ContentCollection}>

/** A row of a screen. Screens ignore rows of an unknown type. */
export type ContentCollection = {id: string} & Selected<{
  label: string
  type: string
  contentCollectionItems: ModelConnection<ContentCollectionItem>
}>

/** A card in a row. */
export type ContentCollectionItem = {id: string} & Selected<{
  order: number
  active: number
  tab: string
  header: string
  /** Tagline of a hero card. */
  marketingTag: string
  /** Title of a hero card's button. */
  ctaLabel: string
  exclusiveSeason: boolean
  images: ImageAsset[]
  action: ContentCollectionItemAction
  curatedMix: CuratedMix
  episode: Episode
  season: Season
  series: Series
}>
export type ContentCollectionItemAction = Selected<{
  actionType: string
  /** The URL of the promoted video. */
  destination: string
  /** JSON with `seriesName`, `title`, `date` and `explicit`. */
  metadata: string
}>

/** A browse page. */
export type DiscoveryScreen = {id: string} & Selected<{
  title: string
  description: string
  status: string
  order: number
  coverImageUrl: string
  coverImageInternalUrl: string
  imageUrl: string
  imageInternalUrl: string
  discoveryScreenRows: ModelConnection<DiscoveryScreenRow>
}>
export type DiscoveryScreenRow = {id: string} & Selected<{
  title: string
  order: number
  rowType: 'ROW' | 'LIST'
  logicType: 'EDITORIAL' | 'DYNAMIC'
  indexType: 'SHOWS' | 'EPISODES' | 'SEASONS'
  shouldDisplayRanking: boolean
  /** If set, the row shows the dynamic collection with this id instead of `items`. */
  dynamicContentCollectionConfId: string
  items: ModelConnection<DiscoveryScreenRowItem>
}>
export type DiscoveryScreenRowItem = {id: string} & Selected<{series: Series; season: Season; episode: Episode; curatedMix: CuratedMix}>

// ---- The user

/** A user's progress on an episode. */
export type ListeningHistory = Selected<{
  id: string
  user: string
  episodeID: string
  historyEpisodeID: string
  seriesID: string
  /** 0 to 100. */
  percentageCompleted: number
  saved: boolean
  updatedAt: string
  /** Null if the episode was replaced. Use the first one of `oldEpisodes` then. */
  episode: Episode
  oldEpisodes: ModelConnection<Episode>
}>

/** A show that a user follows, or has followed. */
export type Favorite = {id: string} & Selected<{
  user: string
  seriesID: string
  status: 'active' | 'inactive'
  createdAt: string
  updatedAt: string
  series: Series
}>

/** A followed show as the car screens list it. */
export type UserFavoriteSeries = {id: string} & Selected<{
  title: string
  episodeCount: number
  episodeCountFull: number
  image: ImageAsset
  order: SeriesOrder
  seasonCount: number
}>
/** Pages count from 1. */
export type UserFavoriteSeriesPage = Selected<{items: UserFavoriteSeries[]; page: number; page_size: number; total_pages: number}>

export type CustomerEntitlement = 'brimolaPlus' | 'free'
export type Customer = Selected<{
  id: string
  user: string
  /** The user's tier. */
  entitlement: CustomerEntitlement
  referringShow: string
  signUpProvider: string
  thirdPartyEmailConfirmed: boolean
  passwordResetAt: string
  createdAt: string
  updatedAt: string
}>

/** The user's settings on the server. */
export type AccountSetting = Selected<{
  id: string
  user: string
  playbackContinuous: boolean
  downloadsNewEpisodes: boolean
  downloadsDeletePlayedEpisodes: boolean
  downloadsAllowWiFiOnly: boolean
  notificationsEnablePushIOS: boolean
  notificationsEnablePushAndroid: boolean
  notificationsNewsOptIn: boolean
  superfan: boolean
  adOptOut: boolean
  timezone: string
  customerQueueID: string
  customerQueue: CustomerQueue
  createdAt: string
  updatedAt: string
}>
export type CustomerQueue = {id: string} & Selected<{
  customerID: string
  createdAt: string
  updatedAt: string
  episodes: Selected<{episodeId: string; createdAt: string; episode: Episode}>[]
}>

export type IdentityProvider = 'COGNITO' | 'Facebook' | 'Google' | 'LoginWithAmazon' | 'SignInWithApple'
/** A sign-in identity that is linked to the account. */
export type FederatedIdentity = {id: string} & Selected<{
  user: string
  provider: IdentityProvider
  externalID: string
  usedForSignUp: boolean
  createdAt: string
  updatedAt: string
}>
/** The response to a provider's identity token. */
export type FederatedTokenSignInResult = Selected<{
  /** The response to the custom challenge of the user pool. */
  code: string
  status: 'NEW_USER' | 'EXISTING_USER' | 'EMAIL_ALREADY_EXISTS'
  user: string
  email: string
  existingProviders: IdentityProvider[]
}>

export type ListenerStats = Selected<{
  eoy: Selected<{firstShow: Series; mostListenedToShow: Series; totalMinutesListened: number; totalEpisodesCompleted: number}>
}>

// ---- Downloads

/** The metadata stored with a download. */
export type DownloadMetadataRecord = {
  episode: Episode
  /** When the download was started, in milliseconds. */
  downloadTime: number
  isAtmosTrack: boolean
  /** The download engine manages the media file. */
  isPenthera: boolean
  /** Whether the user had the plus tier when the download was started. */
  isBrimolaPlus: boolean
}

/** A downloaded episode, as read from the device. */
export type DownloadedEpisodeItem = {
  episodeData: DownloadMetadataRecord
  downloadInfo?: {path?: string; size?: number; contentType?: string}
  seriesImagePath?: string
  seriesSmallImagePath?: string
  audioPath?: string
  audioPlusPath?: string
  /** Deleted by the user, who can still undo it. */
  isSoftDelete?: boolean
}
