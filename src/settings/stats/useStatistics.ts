import {useCallback, useEffect, useState} from 'react'
import {newestOnly} from '#/core/order/lateAnswers'

/** `statistics` is undefined while they are on their way, and null when they cannot be had. */
export function useStatistics<Statistics>(fetchStatistics: (year?: number | null) => Promise<Statistics | null>, year?: number | null) {
  const [statistics, setStatistics] = useState<Statistics | null>()
  const [loads] = useState(newestOnly)

  const load = useCallback(async () => {
    const counts = loads.begin()
    setStatistics(undefined)
    const found = await fetchStatistics(year)
    if (counts()) setStatistics(found)
  }, [loads, fetchStatistics, year])

  useEffect(() => {
    void load()
    return loads.end
  }, [loads, load])

  return {statistics, load}
}
