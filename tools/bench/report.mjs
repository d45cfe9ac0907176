// Statistics and output for all benchmarks.
const sorted = values => [...values].sort((a, b) => a - b)
export const median = values => sorted(values)[Math.floor(values.length / 2)]
export const percentile = (values, share) => sorted(values)[Math.ceil(values.length * share) - 1]

const format = (value, unit) => `${value.toFixed(value >= 100 ? 0 : 1)} ${unit}`

/**
 * Prints one result. `beside` is the value to compare with. The limit is for the ratio of both (`ratio`), for their difference (`more`), or for
 * the result alone (`most`).
 */
export function row(what, unit, ours, {beside, name = 'empty page', ratio, more, most} = {}) {
  const [value, limit, goal] =
    ratio !== undefined
      ? [ours / beside, ratio, `at most ${ratio} times`]
      : more !== undefined
        ? [ours - beside, more, `at most ${format(more, unit)} more`]
        : [ours, most ?? Number.POSITIVE_INFINITY, most === undefined ? '' : `at most ${format(most, unit)}`]
  const mark = goal ? (value <= limit ? 'ok  ' : 'OVER') : '    '
  const other = beside === undefined ? '' : `${name} ${format(beside, unit)}, ratio ${(ours / beside).toFixed(2)}`
  console.log(`  ${mark} ${what.padEnd(44)} ${format(ours, unit).padStart(10)}  ${[other, goal && `(${goal})`].filter(Boolean).join('  ')}`)
}
