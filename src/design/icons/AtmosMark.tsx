import {Path} from 'react-native-svg'
import {Lettering} from './Lettering'

type AtmosMarkProps = {word: string; centerX: number; centerY: number; height: number; width: number; weight?: number}

/** The double D with a word beside it, in white, centred on a point. */
export function AtmosMark({word, centerX, centerY, height, width, weight}: AtmosMarkProps) {
  const unit = height / 8
  const left = centerX - width / 2
  const wordLeft = left + 15 * unit
  return (
    <>
      <Path d="M0 0h1.4a4 4 0 0 1 0 8H0zM11.6 0h-1.4a4 4 0 0 0 0 8h1.4z" transform={`translate(${left} ${centerY - height / 2}) scale(${unit})`} fill="#fff" />
      <Lettering word={word} centerX={(wordLeft + left + width) / 2} centerY={centerY} height={height * 0.8} color="#fff" weight={weight} />
    </>
  )
}
