import {Circle, Path, Rect} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const ShowPage = () => (
  <LineDrawing stroke="#fff">
    <Rect x={2.75} y={5.75} width={12.5} height={15.5} rx={1.5} />
    <Path d="m7.4 3.9.1-.4a1.5 1.5 0 0 1 1.8-1.1l10.8 2.5a1.5 1.5 0 0 1 1.1 1.8L18.4 18.6" />
    <Circle cx={9} cy={13.5} r={3.75} />
    <Path d="M8.25 12.15v2.7l2.2-1.35z" strokeWidth={1} />
  </LineDrawing>
)
