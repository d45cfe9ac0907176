/*
 * Lists hand-picked playlists, each an ordered series of episode ids that can come from several
 * shows.
 */
import {pictures} from './addresses.ts'
import type {CuratedMix} from './types.ts'

/**
 * An episode id starts with the id of its show: '1001013' belongs to show 1001. Ids are strings
 * and can't be treated as numbers, as '1006002:1' shows. The id passed to `pictures` repeats the
 * mix's own.
 */
export const mixes: CuratedMix[] = [
  {
    id: '2001',
    title: 'One of Each',
    description: 'A crossing, a coin and an otter. Start anywhere.',
    images: pictures('mix', '2001'),
    // The fifth episode doesn't exist any more.
    episodeIDs: ['1001001', '1002004', '1003002', '1001013', '1002099', '1002023', '1003006', '1001028', '1002036'],
  },
  {
    id: '2002',
    title: 'After the Rain',
    description: 'Eight recordings with water, wood and an open window in them.',
    images: pictures('mix', '2002'),
    episodeIDs: ['1006003', '1001027', '1001044', '1006002:1', '1001035', '1006007', '1006006', '1001002'],
  },
  {
    id: '2003',
    title: 'Four for the Back Seat',
    description: 'Long enough for one motorway, short enough for one child.',
    images: pictures('mix', '2003'),
    episodeIDs: ['1003001', '1003003', '1003008', '1003012'],
  },
]
