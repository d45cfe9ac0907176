export type Picture = {width: number; height: number; type: string; data: Buffer}

/** Reads the type and size of a picture from its header. */
export function pictureOf(data: Buffer): Picture {
  const start = data.toString('latin1', 0, 16)
  if (start.startsWith('\x89PNG')) return {type: 'image/png', width: data.readUInt32BE(16), height: data.readUInt32BE(20), data}
  if (start.startsWith('GIF8')) return {type: 'image/gif', width: data.readUInt16LE(6), height: data.readUInt16LE(8), data}
  if (start.startsWith('RIFF') && start.endsWith('VP8X'))
    return {type: 'image/webp', width: 1 + data.readUIntLE(24, 3), height: 1 + data.readUIntLE(27, 3), data}
  if (start.startsWith('RIFF') && start.endsWith('VP8 '))
    return {type: 'image/webp', width: data.readUInt16LE(26) & 0x3fff, height: data.readUInt16LE(28) & 0x3fff, data}
  if (start.startsWith('\xff\xd8')) {
    for (let at = 2; at < data.length - 9; at += 2 + data.readUInt16BE(at + 2)) {
      const mark = data.readUInt8(at + 1)
      if (mark >= 0xc0 && mark <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(mark))
        return {type: 'image/jpeg', width: data.readUInt16BE(at + 7), height: data.readUInt16BE(at + 5), data}
    }
  }
  const svg = data.toString('utf8', 0, 500).match(/<svg[^>]*\bwidth="(\d+)"[^>]*\bheight="(\d+)"/)
  if (svg) return {type: 'image/svg+xml', width: Number(svg[1]), height: Number(svg[2]), data}
  throw new Error('This is no picture that the phone knows.')
}
