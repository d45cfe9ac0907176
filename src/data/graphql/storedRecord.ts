/** A cached object with an id. It is stored once, and everything that contains it refers to this instance. */
export class StoredRecord {
  fields: Record<string, unknown> = {}

  constructor(readonly key: string) {}

  merge(fields: object): this {
    Object.assign(this.fields, fields)
    return this
  }

  /** Serializes as a reference. */
  toJSON() {
    return this.key
  }
}
