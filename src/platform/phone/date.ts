/** A calendar day as "yyyy-MM-dd", in the phone's own time zone. */
export const toDay = (date: Date) => [date.getFullYear(), String(date.getMonth() + 1).padStart(2, '0'), String(date.getDate()).padStart(2, '0')].join('-')

export const fromDay = (day: string) => new Date(`${day}T12:00:00`)
