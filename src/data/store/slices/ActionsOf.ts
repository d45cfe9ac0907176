/** The actions of a slice, from a table of their types and payloads; `undefined` stands for no payload. */
export type ActionsOf<Payloads> = {
  [Type in keyof Payloads]: Payloads[Type] extends undefined ? {type: Type; payload?: undefined} : {type: Type; payload: Payloads[Type]}
}[keyof Payloads]
