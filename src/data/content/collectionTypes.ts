/** Type of the home screen itself, not of a row. */
export const SCREEN_TYPE_HOME = 'home'

// Rows of the home screen
export const COLLECTION_TYPE_CONTINUE_LISTENING = 'homeScreen_continueListening'
export const COLLECTION_TYPE_MIXED_CONTENT = 'homeScreen_mixedContent'
export const COLLECTION_TYPE_HERO = 'homeScreen_hero'
export const COLLECTION_TYPE_MORE_LIKE_THIS = 'homeScreen_moreLikeThis'
export const COLLECTION_TYPE_NEW_EPISODES = 'homeScreen_newEpisodes'
export const COLLECTION_TYPE_ALL_SERIES = 'homeScreen_allSeries'
/** Its items are fetched by the collection's id. */
export const COLLECTION_TYPE_DYNAMIC_CONTENT = 'homeScreen_dynamicContent'

// Rows of a wordmark's page
export const COLLECTION_TYPE_FILTER_HERO = 'screen_hero'
export const COLLECTION_TYPE_FILTER_CONTINUE_LISTENING = 'screen_continueListening'
export const COLLECTION_TYPE_FILTER_NEW_EPISODES = 'screen_newEpisodes'
export const COLLECTION_TYPE_FILTER_MIXED_CONTENT = 'screen_mixedContent'
export const COLLECTION_TYPE_FILTER_RECOMMENDATIONS = 'screen_showRecommendationsByGenre'
export const COLLECTION_TYPE_FILTER_ALL_SERIES = 'screen_allSeries'
export const COLLECTION_TYPE_FILTER_DYNAMIC_CONTENT = 'screen_dynamicContent'

/** Marketing cards. The home screen adds these rows itself. */
export const COLLECTION_TYPE_BRAZE_CONTENT_CARDS = 'screen_brazeContentCards'
