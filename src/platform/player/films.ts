import {createListeners} from '../listeners'

const films = createListeners()

/** Trailers and other videos have their own players. Each registers a callback that pauses it. */
export const announceFilm = films.add

/** Called before the episode player starts. */
export const silenceFilms = films.notify
