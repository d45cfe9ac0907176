import {Path, type SvgProps} from '#/platform/svg/svg'
import {LineDrawing} from '../Drawing'

export const DeleteDownloadsIcon = (drawing: SvgProps) => (
  <LineDrawing viewBox="0 0 33 27" width={33} height={27} stroke="#fff" {...drawing}>
    <Path d="M11 3h17.5a2 2 0 0 1 2 2v17a2 2 0 0 1-2 2H11l-8.5-10.5zM16.25 9.25l8.5 8.5M24.75 9.25l-8.5 8.5" />
  </LineDrawing>
)
