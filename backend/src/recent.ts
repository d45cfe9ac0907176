/** Records in the order in which they came, as many of the newest as there is room for. */
export class Recent<T extends object> {
  private entries: {record: T; size: number}[] = []
  private size = 0

  constructor(
    private readonly most: number,
    /** Characters of JSON text. */
    private readonly room: number,
  ) {}

  add(record: T): void {
    const size = JSON.stringify(record).length
    this.entries.push({record, size})
    this.size += size
    if (this.entries.length > this.most || this.size > this.room) this.makeRoom()
  }

  /** Down to three quarters, so that not every new record moves all others. */
  private makeRoom(): void {
    let gone = 0
    while (gone < this.entries.length && (this.entries.length - gone > this.most * 0.75 || this.size > this.room * 0.75))
      this.size -= this.entries[gone++]?.size ?? 0
    this.entries = this.entries.slice(gone)
  }

  list(): T[] {
    return this.entries.map(({record}) => record)
  }

  clear(): void {
    this.entries = []
    this.size = 0
  }
}
