import {G, Path} from '#/platform/svg/svg'
import {wordOutline} from './capitals'

const WORD_LEFT = 15
const WORD_SCALE = 0.56

/** The double D logo with a word next to it, in white, centred on a point. */
export function AtmosMark({word, centerX, centerY, height}: {word: string; centerX: number; centerY: number; height: number}) {
  const {d, width} = wordOutline(word)
  const unit = height / 8
  const left = centerX - ((WORD_LEFT + width * WORD_SCALE) * unit) / 2
  return (
    <G transform={`translate(${left} ${centerY - height / 2}) scale(${unit})`}>
      <Path d="M0 0h1.4a4 4 0 0 1 0 8H0zM11.6 0h-1.4a4 4 0 0 0 0 8h1.4z" fill="#fff" />
      <Path
        d={d}
        transform={`translate(${WORD_LEFT} ${4 - 5 * WORD_SCALE}) scale(${WORD_SCALE})`}
        fill="none"
        stroke="#fff"
        strokeWidth={1.6}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
    </G>
  )
}
