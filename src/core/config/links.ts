import {IMAGE_ENDPOINT, WEB_SITE_URL} from '../env'

export const page = (path: string) => `${WEB_SITE_URL}/${path}`

/** The application's account on the image transformation service. */
export const IMAGE_ACCOUNT = 'brimola'
export const hostedPicture = (id: string) => `${IMAGE_ENDPOINT}/${IMAGE_ACCOUNT}/image/upload/v1/${id}`

// The URL of a share sticker is `baseUrl`, one transformation per layer, and `imageUrl`.
const STICKER_BASE_URL = `${IMAGE_ENDPOINT}/${IMAGE_ACCOUNT}/image/upload/w_1080,h_1920`

export const listeningStatsShare = {
  baseUrl: STICKER_BASE_URL,
  imageUrl: 'v1/Social%20Images/brimola-listening-stats-2023-PNG.png',
  totalMinutesListenedTitle: '',
  totalMinutesListenedValue: 'g_north_west,l_text:Fonts:sticker-bold.otf_80:{value},co_rgb:04B7BE,x_170,y_1610',
  totalEpisodesCompletedTitle: '',
  totalEpisodesCompletedValue: 'g_north_west,l_text:Fonts:sticker-bold.otf_80:{value},co_rgb:04B7BE,x_735,y_1610',
  firstShowImage: 'g_north_west,l_fetch:{value},w_360,h_360,x_100,y_1050',
  firstShowTitle: '',
  firstShowValue: 'g_north_west,w_430,c_fit,l_text:Fonts:sticker-regular.otf_40_line_spacing_4:{value},co_rgb:FFFFFF,x_150,y_1210',
  mostListenedToShowImage: 'g_north_west,l_fetch:{value},w_360,h_360,x_594,y_600',
  mostListenedToShowTitle: '',
  mostListenedToShowValue: '',
}

export const newListeningStatsShare = {
  baseUrl: STICKER_BASE_URL,
  imageUrl: 'v1/Social%20Images/listening-stats-hero.png',
  totalMinutesListenedValue: 'g_north_west,l_text:Fonts:sticker-bold.otf_40:{value}%20MINUTES,co_rgb:40136D,x_460,y_1363',
  totalEpisodesCompletedValue: 'g_center,l_text:Fonts:sticker-heavy.ttf_100:{value},co_rgb:DAFF44,x_23,y_308',
  favoriteGenreValue: 'g_center,w_980,c_limit,l_text:Fonts:sticker-display.ttf_260_underline:{value},co_rgb:DAFF44,x_0,y_720',
  showOneImage: 'g_north_west,l_fetch:{value},w_430,h_430,x_288,y_691,a_9',
  showTwoImage: 'g_north_west,l_fetch:{value},w_270,h_270,x_650,y_640,a_-18',
  showThreeImage: 'g_north_west,l_fetch:{value},w_270,h_270,x_800,y_790,a_19',
  showNumberLabelBoxOne: 'g_north_west,l_text:Fonts:sticker-bold.otf_50:00,co_rgb:40136D,a_-34,b_rgb:40136D,x_255,y_1020',
  showNumberLabelOne: 'g_north_west,l_text:Fonts:sticker-label.ttf_31:01,co_rgb:ffffff,x_275,y_1048',
  showNumberLabelBoxTwo: 'g_north_west,l_text:Fonts:sticker-bold.otf_50:00,co_rgb:40136D,a_-34,b_rgb:40136D,x_680,y_862',
  showNumberLabelTwo: 'g_north_west,l_text:Fonts:sticker-label.ttf_31:02,co_rgb:ffffff,x_700,y_891',
  showNumberLabelBoxThree: 'g_north_west,l_text:Fonts:sticker-bold.otf_50:00,co_rgb:40136D,a_-12,b_rgb:40136D,x_980,y_1030',
  showNumberLabelThree: 'g_north_west,l_text:Fonts:sticker-label.ttf_31:03,co_rgb:ffffff,x_995,y_1053',
}
