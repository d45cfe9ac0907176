// Reducer for the trailer of a hero card. Only the active card plays one, and only while the player is paused.

type Trailer = {
  /** Whether the video replaces the artwork. */
  isShown: boolean
  isPlaying: boolean
  isMuted: boolean
  /** Started without a press, so errors are not shown. */
  isAutoplayed: boolean
  /** When the countdown ends, as a `steadyNow` timestamp. */
  autoplayAt: number | null
  /** Requested while an episode was playing: starts once the player has paused. */
  isWaitingForPause: boolean
}

export const NO_TRAILER: Trailer = {isShown: false, isPlaying: false, isMuted: false, isAutoplayed: false, autoplayAt: null, isWaitingForPause: false}

const started = {...NO_TRAILER, isShown: true, isPlaying: true}

type TrailerEvent =
  | {type: 'countdown'; until: number}
  /** The countdown has ended. */
  | {type: 'autoplay'}
  | {type: 'press'; isPlayerPaused: boolean}
  | {type: 'mute'}
  /** `isFocused`: the card is active and Home is the current screen. `mayPlay`: the player is paused too. */
  | {type: 'conditions'; mayPlay: boolean; isFocused: boolean}
  /** The list has stopped scrolling with the card out of view. */
  | {type: 'scrolledAway'}
  | {type: 'stop'}

export function changeTrailer(trailer: Trailer, event: TrailerEvent): Trailer {
  switch (event.type) {
    case 'countdown':
      return trailer.isShown ? trailer : {...trailer, autoplayAt: event.until}
    case 'autoplay':
      return {...started, isMuted: true, isAutoplayed: true}
    case 'press':
      if (trailer.isShown) return {...trailer, isPlaying: !trailer.isPlaying}
      return event.isPlayerPaused ? started : {...NO_TRAILER, isWaitingForPause: true}
    case 'mute':
      return {...trailer, isMuted: !trailer.isMuted}
    case 'conditions':
      if (event.mayPlay) return trailer.isWaitingForPause ? started : trailer
      return event.isFocused && trailer.isWaitingForPause ? trailer : NO_TRAILER
    case 'scrolledAway':
      return trailer.isShown && !trailer.isPlaying ? trailer : NO_TRAILER
    case 'stop':
      return NO_TRAILER
  }
}
