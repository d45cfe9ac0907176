import {Circle, Rect} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const Hifispeaker = () => (
  <LineDrawing width={24} height={24} stroke="#fff">
    <Rect x={5} y={2.75} width={14} height={18.5} rx={2} />
    <Circle cx={12} cy={14.5} r={3.75} />
    <Circle cx={12} cy={7} r={1.25} fill="#fff" stroke="none" />
  </LineDrawing>
)
