/**
 * Writes the newest wish for each key. The next write starts when the former has ended, and wishes that were overtaken meanwhile are never sent.
 * The returned promise completes when the newest wish of that key has been written; `write` must not reject.
 */
export function lastWins<Wish>(write: (wish: Wish) => Promise<void>) {
  const wishes = new Map<string, Wish>()
  const writing = new Map<string, Promise<void>>()

  async function writeAll(key: string) {
    for (let wish = wishes.get(key); wish !== undefined; wish = wishes.get(key)) {
      wishes.delete(key)
      await write(wish)
    }
    writing.delete(key)
  }

  return (key: string, wish: Wish): Promise<void> => {
    wishes.set(key, wish)
    const underWay = writing.get(key)
    if (underWay) return underWay
    const started = writeAll(key)
    writing.set(key, started)
    return started
  }
}
