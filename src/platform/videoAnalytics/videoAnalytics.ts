import {useCallback, useEffect, useRef} from 'react'
import {services} from '../services'
import type {Connector, UseVideoAnalytics} from './contract'

const record = (name: string, data?: object) => services.record('video', 'event', name, data)

export const useVideoAnalytics: UseVideoAnalytics = () => {
  const connector = useRef<Connector | null>(null)
  useEffect(() => () => connector.current?.destroy(), [])
  const connect = useCallback((_player: unknown, {data}: {data: object}) => {
    connector.current?.destroy()
    record('start', data)
    connector.current = {
      changeVideo: changed => record('change', changed),
      destroy() {
        connector.current = null
        record('stop')
      },
    }
  }, [])
  return [connector, connect]
}
