// What becomes of a card's trailer. Only the card in front has one running, and only while nothing else is heard.

type Trailer = {
  /** The film stands in place of the artwork. */
  isShown: boolean
  isPlaying: boolean
  isMuted: boolean
  /** Nobody pressed: a failure is nobody's business either. */
  isUnasked: boolean
  /** When the countdown ends, by `steadyNow`. */
  autoplayAt: number | null
  /** It was asked for while an episode played, which is on its way to pause. */
  isAwaitingSilence: boolean
}

export const NO_TRAILER: Trailer = {isShown: false, isPlaying: false, isMuted: false, isUnasked: false, autoplayAt: null, isAwaitingSilence: false}

const started = {...NO_TRAILER, isShown: true, isPlaying: true}

type TrailerEvent =
  | {type: 'countdown'; until: number}
  /** The countdown has ended. */
  | {type: 'autoplay'}
  | {type: 'press'; isQuiet: boolean}
  | {type: 'mute'}
  /** `mayPlay`: the card is in front, on the screen in front, and nothing else plays. `isInFront`: only the last is missing. */
  | {type: 'surroundings'; mayPlay: boolean; isInFront: boolean}
  /** The list has come to rest with the card out of view. */
  | {type: 'scrolledAway'}
  | {type: 'stop'}

export function changeTrailer(trailer: Trailer, event: TrailerEvent): Trailer {
  switch (event.type) {
    case 'countdown':
      return trailer.isShown ? trailer : {...trailer, autoplayAt: event.until}
    case 'autoplay':
      return {...started, isMuted: true, isUnasked: true}
    case 'press':
      if (trailer.isShown) return {...trailer, isPlaying: !trailer.isPlaying}
      return event.isQuiet ? started : {...NO_TRAILER, isAwaitingSilence: true}
    case 'mute':
      return {...trailer, isMuted: !trailer.isMuted}
    case 'surroundings':
      if (event.mayPlay) return trailer.isAwaitingSilence ? started : trailer
      return event.isInFront && trailer.isAwaitingSilence ? trailer : NO_TRAILER
    case 'scrolledAway':
      return trailer.isShown && !trailer.isPlaying ? trailer : NO_TRAILER
    case 'stop':
      return NO_TRAILER
  }
}
