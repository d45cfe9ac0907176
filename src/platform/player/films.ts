import {createListeners} from '../listeners'

const films = createListeners()

/** Trailers and films have players of their own. Each hands over how it is silenced. */
export const announceFilm = films.add

/** For the episode player, before it is heard. */
export const silenceFilms = films.tell
