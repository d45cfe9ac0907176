import {Path, type SvgProps} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const ClearCacheIcon = (drawing: SvgProps) => (
  <LineDrawing viewBox="0 0 32 32" width={32} height={32} stroke="#fff" {...drawing}>
    <Path d="M27.5 4 18 13.5M14.25 10.75l7 7c-2.75 3-4.5 6.25-5 10-5-1.25-10.25-6.5-11.75-11.5 4-.5 7-2.75 9.75-5.5zM8.25 22.5l4.25-4M12 26l3.25-4.75M22 27.75h6M24.25 23.25h3.75" />
  </LineDrawing>
)
