/** By id: the name, and the text of the genre page. */
export const genres: Record<string, [name: string, description: string]> = {
  science: ['Science', 'How it works, and who found out.'],
  mystery: ['Mystery', 'Somebody here knows more than they say.'],
  business: ['Business', 'Money, work and the people behind both.'],
  comedy: ['Comedy', 'For the train, if you don’t mind laughing on it.'],
  history: ['History', 'It happened, and then it happened differently.'],
  'true-crime': ['True Crime', 'Cases that were closed too soon.'],
  'news-politics': ['News & Politics', 'The day, without the noise.'],
  'entertainment-culture': ['Entertainment & Culture', 'Music, stage, kitchens and everything in between.'],
  'health-fitness': ['Health & Fitness', 'Be kind to your knees.'],
  'kids-family': ['Kids & Family', 'For the back seat and the bottom bunk.'],
  'personal-growth-relationships': ['Personal Growth & Relationships', 'The things we mean to say.'],
  sports: ['Sports', 'Not the results. The rest of it.'],
  government: ['Government', 'Who decides, and at what time on a Thursday.'],
  fiction: ['Fiction', 'Stories made for your ears.'],
  velmora: ['Velmora', 'Music and the city after dark.'],
  dunmarch: ['Dunmarch', 'Weather, walking and old stories.'],
}
