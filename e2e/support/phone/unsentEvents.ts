import type {Phone} from './phone'

/** Stores events like the analytics SDK does while the phone is offline. Their property "n" counts up from 0. */
export function storeUnsentEvents(phone: Phone, count: number): void {
  const key = `AMP_unsent_${process.env.EXPO_PUBLIC_AMPLITUDE_API_KEY?.slice(0, 10)}`
  const about = 'x'.repeat(600) // the size of a usual event
  const events = Array.from({length: count}, (_, n) => ({event_type: 'Offline', event_properties: {n, about}, device_id: 'phone', time: n, insert_id: `${n}`}))
  phone.records.set(key, JSON.stringify(events))
}
