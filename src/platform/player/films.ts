import type {Off} from '../contract'

const films = new Set<() => void>()

/** Trailers and films have players of their own. Each hands over how it is silenced. */
export function announceFilm(pause: () => void): Off {
  films.add(pause)
  return () => void films.delete(pause)
}

/** For the episode player, before it is heard. */
export function silenceFilms() {
  for (const pause of films) pause()
}
