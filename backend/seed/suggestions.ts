/** What other people have searched for. The last one is what somebody once tried. */
export const suggestions = [
  'true crime',
  'true crime cold cases',
  'sleep stories',
  'sleep sounds rain',
  'stories for kids',
  'songs for kids',
  'songs for the car',
  'sea stories',
  'ghost stories',
  'ghost stories at sea',
  'daily news',
  'daily business news',
  'history of trade',
  'history of salt',
  'comedy cooking',
  'comedy in hindi',
  'podcasts in spanish',
  'podcasts in german',
  'podcasts in french',
  'short episodes',
  'short stories',
  'dolby atmos',
  'nature walks',
  'night music',
  'new shows',
  'listening stats',
  'trailers',
  'trailers <img src=x onerror=alert(1)>',
]

/** Pages that an editor has attached to a query, and the indices that bring them. */
export const contentPages: Record<string, {indices: string[]; page: object}[]> = {
  stats: [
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
  ],
}
