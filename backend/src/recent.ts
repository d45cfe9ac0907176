/** A log that keeps only the newest records, limited by their number and total size. */
export class Recent<T extends object> {
  private entries: {record: T; size: number}[] = []
  private size = 0

  constructor(
    private readonly maxCount: number,
    /** In characters of JSON. */
    private readonly maxSize: number,
  ) {}

  add(record: T): void {
    const size = JSON.stringify(record).length
    this.entries.push({record, size})
    this.size += size
    if (this.entries.length > this.maxCount || this.size > this.maxSize) this.removeOldest()
  }

  /** Shrinks to three quarters of the limits, so that not every `add` has to copy the array. */
  private removeOldest(): void {
    let removed = 0
    while (removed < this.entries.length && (this.entries.length - removed > this.maxCount * 0.75 || this.size > this.maxSize * 0.75))
      this.size -= this.entries[removed++]?.size ?? 0
    this.entries = this.entries.slice(removed)
  }

  list(): T[] {
    return this.entries.map(({record}) => record)
  }

  clear(): void {
    this.entries = []
    this.size = 0
  }
}
