import {Path} from '#/platform/svg/svg'
import {type Drawable, wordOutline} from './capitals'

type LetteringProps<Word extends string> = {word: Drawable<Word>; centerX: number; centerY: number; height: number; color: string; weight?: number}

/** A word as SVG path, centred on a point. `weight` is the stroke width for capitals 10 high. */
export function Lettering<Word extends string>({word, centerX, centerY, height, color, weight = 1.6}: LetteringProps<Word>) {
  const {d, width} = wordOutline(word)
  const scale = height / (10 + weight)
  return (
    <Path
      d={d}
      transform={`translate(${centerX - (width * scale) / 2} ${centerY - 5 * scale}) scale(${scale})`}
      fill="none"
      stroke={color}
      strokeWidth={weight}
      strokeLinecap="round"
      strokeLinejoin="round"
    />
  )
}
