import {Circle, Path} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const EpisodePage = () => (
  <LineDrawing stroke="#fff">
    <Path d="M14 2.75H6.25a1.5 1.5 0 0 0-1.5 1.5v15.5a1.5 1.5 0 0 0 1.5 1.5h11.5a1.5 1.5 0 0 0 1.5-1.5V8zV8h5.25" />
    <Circle cx={12} cy={14.25} r={4} />
    <Path d="M11.25 12.9v2.7l2.2-1.35z" strokeWidth={1} />
  </LineDrawing>
)
