/** The union of a slice's actions, from a map of action type to payload type. `undefined` means no payload. */
export type ActionsOf<Payloads> = {
  [Type in keyof Payloads]: Payloads[Type] extends undefined ? {type: Type; payload?: undefined} : {type: Type; payload: Payloads[Type]}
}[keyof Payloads]
