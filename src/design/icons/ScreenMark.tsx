import {Path, Rect} from '#/platform/svg/svg'

/** A small screen with a play triangle: the video symbol in badges. */
export const ScreenMark = ({centerX}: {centerX: number}) => (
  <>
    <Rect x={centerX - 7} y={5.5} width={14} height={9} rx={1} fill="none" stroke="#fff" strokeWidth={0.75} />
    <Path d={`M${centerX - 1.5} 7.75v4.5l3.9-2.25z`} fill="#fff" />
  </>
)
