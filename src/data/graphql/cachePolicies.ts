import type {FieldPolicy, TypePolicies} from '@apollo/client/cache'

// Answers that select different parts of the same list or record add up; without this the later one would replace the earlier.
const merged: FieldPolicy = {merge: true}
const allMerged = (...fields: string[]) => Object.fromEntries(fields.map(field => [field, merged]))

export const typePolicies: TypePolicies = {
  Favorite: {
    fields: {
      // Some answers name the show without its id: those fields go into the stored show.
      series: {merge: (stored, incoming, {isReference, mergeObjects}) => (isReference(incoming) ? incoming : mergeObjects(stored, incoming))},
    },
  },
  Series: {
    fields: allMerged(
      'contentCollections',
      'favorites',
      'episodes',
      'episodePopularity',
      'episodeReleases',
      'hosts',
      'genres',
      'networks',
      'seasonPopularity',
      'seasons',
    ),
  },
  Season: {fields: allMerged('episodes')},
  Episode: {fields: allMerged('listeningHistory')},
  Query: {
    fields: {
      // The list screens append their pages to the first one, so all pages share its place.
      episodesBySeason: {keyArgs: ['seasonID', 'sortDirection'], merge: true},
      favoritesByUser: {keyArgs: ['user'], merge: true},
    },
  },
}
