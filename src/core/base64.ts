// A multiple of three, so that chunks need no padding, and small enough for the arguments of one call.
const CHUNK_SIZE = 0x6000

export function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let start = 0; start < bytes.length; start += CHUNK_SIZE) text += btoa(String.fromCharCode(...bytes.subarray(start, start + CHUNK_SIZE)))
  return text
}
