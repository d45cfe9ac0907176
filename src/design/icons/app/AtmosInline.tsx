import {AtmosMark} from '../AtmosMark'
import {Drawing} from '../Drawing'

export const AtmosInline = () => (
  <Drawing viewBox="0 0 200 28" width={200} height={28}>
    <AtmosMark word="DOLBY ATMOS" centerX={100} centerY={14} height={24} />
  </Drawing>
)
