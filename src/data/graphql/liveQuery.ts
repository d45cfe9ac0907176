import type {Off} from '#/platform/contract'
import {createListeners} from '#/platform/listeners'
import {documentOf, type Variables} from './document'
import {ask} from './request'
import {answers, type Places} from './responseCache'

export type LiveQueryState<Data> = {
  data?: Data
  /** Until the first answer, or its failure, has arrived. Refetches and further pages do not raise it again. */
  loading: boolean
  /** Of the last attempt; a new one takes it back only when it succeeds. */
  error?: Error
  /** Attempts that have failed since the last answer. */
  failures: number
}
export type LiveQueryHandlers<Data> = {
  /** Each answer to this query; not what other queries change in the store. */
  onCompleted?(data: Data): void
  onError?(failure: Error): void
}
export type LiveQuery<Data> = {
  read(): LiveQueryState<Data>
  /** The request is sent for the first subscriber. */
  subscribe(onChange: () => void): Off
  /** Completes with the answer or its failure, which `error` and `onError` tell. */
  refetch(): Promise<void>
  /** Asks for a further page with these variables; how it joins the others is up to the store. Rejects when the request fails. */
  fetchMore(next: Variables): Promise<void>
}

function doMeet(some: Places, others: Places) {
  for (const place of some) if (others.has(place)) return true
  return false
}

const open = new Set<() => Promise<void>>()
/** For all that screens show. */
export const refetchAll = () => Promise.all([...open].map(refetch => refetch()))

/** One query with one set of variables. It starts with what is stored, asks for news each time, and is kept up to date by the store. */
export function liveQuery<Data>({query, variables = {}}: {query: string; variables?: Variables}, handlers: () => LiveQueryHandlers<Data>): LiveQuery<Data> {
  const document = documentOf(query)
  const listeners = createListeners()
  let attempt = new AbortController()
  let places: Places = new Set()
  let isWriting = false
  let state: LiveQueryState<Data> = {data: stored(), loading: true, failures: 0}

  /** What is known by now. `places` then says of what it is made. */
  function stored(before?: Data) {
    places = new Set()
    return answers.read(document, variables, before, places)
  }
  function change(news: Partial<LiveQueryState<Data>>) {
    const now = {...state, ...news}
    if (Object.entries(now).every(([name, value]) => state[name as keyof typeof now] === value)) return
    state = now
    listeners.notify()
  }
  function write(answer: object) {
    isWriting = true // the change is told once, with all that it means here
    answers.write(document, variables, answer)
    isWriting = false
    return stored(state.data) ?? (answer as Data)
  }

  function refetch() {
    const former = attempt
    attempt = new AbortController()
    const {signal} = attempt
    const take = (answer: object) => {
      if (signal.aborted) return
      const data = write(answer)
      change({data, loading: false, error: undefined, failures: 0})
      handlers().onCompleted?.(data)
    }
    const fail = (error: Error) => {
      if (signal.aborted) return
      change({loading: false, error, failures: state.failures + 1})
      handlers().onError?.(error)
    }
    const asked = ask(document, variables, signal).then(take, fail)
    former.abort() // only now: both may wait for the same request
    return asked
  }

  /** Whoever brought it: a failure before it no longer counts. */
  function show(data?: Data) {
    if (data !== undefined && data !== state.data) change({data, error: undefined, failures: 0})
  }

  function start(): Off {
    const readAgain = () => show(stored(state.data))
    const off = answers.onChange(changed => void (!isWriting && doMeet(places, changed) && readAgain()))
    open.add(refetch)
    readAgain()
    void refetch()
    return () => {
      attempt.abort()
      off()
      open.delete(refetch)
    }
  }

  let stop: Off | undefined
  let subscribers = 0
  return {
    read: () => state,
    subscribe(onChange) {
      const off = listeners.add(onChange)
      if (subscribers++ === 0) stop = start()
      return () => {
        off()
        if (--subscribers === 0) stop?.()
      }
    },
    refetch,
    async fetchMore(next) {
      answers.write(document, variables, await ask(document, {...variables, ...next}), next)
    },
  }
}
