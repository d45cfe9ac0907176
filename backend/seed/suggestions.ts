/** What other people have searched for, besides the titles of shows. Each finds something, as the tests see to. */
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

/** What somebody once tried. It comes after all others. */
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

/** Pages that an editor has attached to a query, and the indices that bring them. */
export const contentPages: Record<string, AttachedPage[]> = {stats: statistics, 'listening stats': statistics}
