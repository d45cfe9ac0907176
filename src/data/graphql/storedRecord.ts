/** What has an id is stored once. Wherever answers mention it, they hold this. */
export class StoredRecord {
  fields: Record<string, unknown> = {}

  constructor(readonly key: string) {}

  take(fields: object): this {
    Object.assign(this.fields, fields)
    return this
  }

  /** Within another record its name is enough. */
  toJSON() {
    return this.key
  }
}
