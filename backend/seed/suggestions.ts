/** Search suggestions in addition to the titles of shows. Each must find something, which a test checks. */
export const suggestions = [
  'true crime',
  'true crime cold ground',
  'stories for kids',
  'songs for kids',
  'ghost stories',
  'rain at night',
  'night train',
  'morning news',
  'business news',
  'mystery fiction',
  'history of salt',
  'comedy kitchen',
  'sports and fitness',
  'science for kids',
  'personal growth',
  'politics',
  'interview',
  'lighthouse',
  'elections',
  'football',
  'coffee',
  'music',
  'korean drama',
  'tea in hindi',
  'listening stats',
]

/** A suggestion with an XSS attempt, which the application must escape. It is the last in the list. */
export const hostileSuggestion = 'trailers <img src=x onerror=alert(1)>'

type AttachedPage = {indices: string[]; page: object}

const statistics: AttachedPage[] = [
  {
    indices: ['series', 'episode'],
    page: {
      id: 'listening-stats',
      title: 'Your Listening Stats',
      description: 'Minutes, episodes and the show you could not stop.',
      location: {screen: '/stats'},
    },
  },
  {
    indices: ['season'],
    page: {id: 'how-we-count', title: 'How We Count', description: 'An episode counts as heard when 95 per cent of it is behind you.'},
  },
]

/** Content pages by search query, with the indices whose results include them. */
export const contentPages: Record<string, AttachedPage[]> = {stats: statistics, 'listening stats': statistics}
