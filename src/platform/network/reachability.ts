import {latestOnly} from '#/platform/async/staleResponses'
import {hasPassed, steadyNow} from '../clock/clock'
import {createListeners} from '../listeners'
import {request} from './request'

// The internet counts as reachable while any of our own addresses answers. While one does, it is asked once a minute.

const ANSWER_WITHIN_MS = 15_000
/** The next address is asked when the one before has failed, or has not answered for so long. */
const NEXT_ADDRESS_MS = 2000
const ASK_AGAIN_MS = {reachable: 60_000, lost: 5000}
/** Without an answer for so long, the internet counts as lost. Music may be playing over a slow connection: that one gets more time. */
const SILENCE_MS = {reachable: 10_000, lost: 5000}
const LATE_MS = 2000
/** What fails for another reason than the network often fails in a row. */
const DOUBT_AGAIN_MS = 1000

let addresses: string[] = []
export const setAddresses = (own: string[]) => {
  addresses = own.filter(Boolean)
}

async function anyAnswer([address, ...others]: string[]): Promise<void> {
  if (!address) throw new Error('No address answers')
  const answer = request(address, ANSWER_WITHIN_MS)
  const isLate = new Promise<void>((_, reject) => setTimeout(reject, NEXT_ADDRESS_MS))
  await Promise.race([answer, isLate]).catch(() => Promise.any([answer, anyAnswer(others)]))
}

/** Whether any of our addresses answers now. */
export const reach = (): Promise<boolean> =>
  anyAnswer(addresses).then(
    () => true,
    () => false,
  )

// ---- What is known of the present connection

let isReachable: boolean | null = null
let isAsking = false
let askedAt = 0
let timer: ReturnType<typeof setTimeout> | undefined
const questions = latestOnly()
const connections = latestOnly()
const answers = createListeners()

function conclude(answer: boolean) {
  isAsking = false
  isReachable = answer
  answers.tell()
}

function ask() {
  clearTimeout(timer)
  isAsking = true
  askedAt = steadyNow()
  const isNewest = questions.begin()
  const isSameConnection = connections.watch()
  const silenceMs = isReachable ? SILENCE_MS.reachable : SILENCE_MS.lost
  const begun = Date.now()
  timer = setTimeout(() => {
    // A timer that comes late slept with the application, and the answer too.
    if (!hasPassed(silenceMs + LATE_MS, begun)) conclude(false)
    ask()
  }, silenceMs)
  void reach().then(answer => {
    // On a slow connection the answer to an earlier question counts too.
    if (!isSameConnection() || !(answer || isNewest())) return
    questions.end()
    clearTimeout(timer)
    timer = setTimeout(ask, answer ? ASK_AGAIN_MS.reachable : ASK_AGAIN_MS.lost)
    conclude(answer)
  })
}

/** Null while it is unknown. */
export const reachability = {
  get state() {
    return isReachable
  },
  /** Told after each answer, also when it is the same again. */
  onAnswer: answers.add,
  ask,
  /** The device has another connection, or none. */
  restart(isConnected: boolean) {
    clearTimeout(timer)
    connections.end()
    questions.end()
    if (!isConnected || !isReachable) isReachable = null
    if (isConnected) ask()
  },
}

/** Another request has failed, or is not being answered: the internet may have gone since it was last asked. */
export function doubtReachability() {
  if (isReachable && !isAsking && steadyNow() - askedAt >= DOUBT_AGAIN_MS) ask()
}
