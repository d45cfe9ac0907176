import {useEffect, useState} from 'react'
import {afterPaint} from '#/core/afterPaint'

/** For what no first frame needs: false until the caller's first drawing is on the screen. */
export function useIsPainted(): boolean {
  const [isPainted, setIsPainted] = useState(false)
  useEffect(() => afterPaint(() => setIsPainted(true)), [])
  return isPainted
}
