// Field groups that several documents ask for, as plain text: a document sent holds no fragments.
// What a card or a line of a list reads stands in one group, which every document that feeds it uses: what is missing in one of them
// would be missing on the screen. A document may add to a group, also within its records: "series { slug }" joins the group's "series".
// Whatever belongs to a record with an id asks for that id too.

export const Images = 'images { url height width }'
const Genres = 'genres { items { genre { id name } } }'

/** Whom an episode is for, and whether it can be seen. To play it, see `getEpisode`. */
export const Feeds = `
  media { url { url } }
  mediaPlus { url { featureName url } }`

/** The listener's own entry for an episode. Needs the variable $user. */
export const OwnProgress = `
  listeningHistory(user: {eq: $user}, sortDirection: DESC) { items { id episodeID percentageCompleted updatedAt } nextToken }`

// ---- Cards: catalogue/featured/

const ShowOfCardFields = `id title order childFriendly genreKeywords ${Images} ${Genres}`

/** For the cards of carousels; a show's list draws `EpisodeRowFields`. Needs the variable $user. */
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

/** What `EpisodeCard` draws. */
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
