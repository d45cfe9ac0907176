// Field groups that several documents ask for. Plain text: a document sent holds no fragments.
// Whatever belongs to a record with an id asks for that id too, or two screens would overwrite each other's copy in the client's store.

export const Images = 'images { url height width }'
export const Genres = 'genres { items { genre { id name } } }'

// Needs the variable $user.
export const OwnHistory = 'listeningHistory(user: {eq: $user}, sortDirection: DESC)'

export const ShowEpisodeFields = `
  id duration durationPlus episodeNumber episodeType explicit mediaFeatureKeywords
  media { url { url } }
  mediaPlus { url { featureName url } }
  publishDate publishDatePlus releaseDate title`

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
  order seasonality seasonCount slug title`

export const CuratedMixCardFields = `
  id ${Images} title
  curatedMixEpisodes { items { id } }
  curatedMixSeries { items { curatedMixId seriesId series { ${Images} } } }`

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
