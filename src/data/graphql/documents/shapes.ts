// Selections of fields that several documents share, as strings instead of GraphQL fragments.
// All fields that a card or list row renders are in one group, and every query for that card uses it, so that no field is missing on one screen
// only. A document may select more fields, also of nested objects: "series { slug }" is merged with the group's "series".
// Select the id of every object that has one: the cache needs it.

export const Images = 'images { url height width }'
const Genres = 'genres { items { genre { id name } } }'

/** Shows which tier can play an episode, and whether it has a video. For playback use `getEpisode`. */
export const Feeds = `
  media { url { url } }
  mediaPlus { url { featureName url } }`

/** The user's progress on an episode. Needs the variable $user. */
export const OwnProgress = `
  listeningHistory(user: {eq: $user}, sortDirection: DESC) { items { id episodeID percentageCompleted updatedAt } nextToken }`

// ---- Cards: catalogue/featured/

const ShowOfCardFields = `id title order childFriendly genreKeywords ${Images} ${Genres}`

/** For cards in carousels; the list of a show uses `EpisodeRowFields`. Needs the variable $user. */
export const EpisodeCardFields = `
  id title episodeNumber episodeType explicit mediaFeatureKeywords duration durationPlus publishDate publishDatePlus releaseDate seriesID
  ${Images} ${Feeds} ${OwnProgress}
  season { id seasonNumber title }
  series { ${ShowOfCardFields} }`

export const SeasonCardFields = `
  id title episodeCount episodeCountFull seriesID ${Images}
  series { ${ShowOfCardFields} }`

export const SeriesCardFields = `
  id title seasonCount episodeCount episodeCountFull ${Images} ${Genres}
  exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes adFreeEpisodesAvailable`

export const CuratedMixCardFields = `
  id ${Images} title
  curatedMixEpisodes { items { id } }
  curatedMixSeries { items { curatedMixId seriesId series { id ${Images} } } }`

/** The newest full episode of a followed show. Needs the variable $user. */
export const NewestEpisodeFields = `
  episodes(limit: 1, sortDirection: DESC, filter: {episodeType: {eq: full}}) { items { ${EpisodeCardFields} } nextToken }`

// ---- A show's page

export const ShowEpisodeFields = `
  id duration durationPlus episodeNumber episodeType explicit mediaFeatureKeywords ${Feeds}
  publishDate publishDatePlus releaseDate title`

/** Rendered by `EpisodeCard`, the row on the page of a show. */
export const EpisodeRowFields = `${ShowEpisodeFields} description descriptionPlus ${Images}`

export const HistoryEpisodeFields = `
  id duration durationPlus episodeNumber episodeType publishDate publishDatePlus releaseDate title seasonNumber
  season { id seasonNumber }
  series { id order }`

export const SeriesDetailFields = `
  id adFreeEpisodesAvailable ${Images}
  cinemagraphs { url contentType }
  description descriptionPlus exclusive exclusiveSeasons exclusiveEarlyAccessEpisodes exclusiveBonusEpisodes
  ${Genres}
  childFriendly order seasonality seasonCount slug title`

export const FavoriteFields = `
  id status seriesID user updatedAt createdAt
  series { id title childFriendly episodeCount episodeCountFull order seasonCount ${Images} }`

export const AccountSettingFields = `
  id user playbackContinuous downloadsNewEpisodes downloadsDeletePlayedEpisodes downloadsAllowWiFiOnly
  notificationsEnablePushIOS notificationsEnablePushAndroid notificationsNewsOptIn superfan adOptOut timezone customerQueueID
  customerQueue {
    id customerID createdAt updatedAt
    episodes {
      episodeId createdAt
      episode {
        id historyEpisodeId guid description descriptionPlus duration durationPlus episodeNumber episodeType episodeTypeString
        publishDate publishDatePlus releaseDate seasonID seriesID title titleRaw sourceGuid sourceGuidPlus keywords mediaFeatureKeywords
        slug explicit seasonNumber latestMonthlyPopularity childFriendly isV2EpisodeId hasMedia hasMediaPlus episodeOrderingKey createdAt updatedAt
      }
    }
  }
  createdAt updatedAt`
