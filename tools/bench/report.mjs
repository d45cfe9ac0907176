// What every measurement needs: the middle of several, and a line that says how it stands.
const sorted = values => [...values].sort((a, b) => a - b)
export const median = values => sorted(values)[Math.floor(values.length / 2)]
export const percentile = (values, share) => sorted(values)[Math.ceil(values.length * share) - 1]

const figure = (value, unit) => `${value.toFixed(value >= 100 ? 0 : 1)} ${unit}`

/** One row: ours, what stands beside it, and the goal for their ratio, their difference or ours alone. */
export function row(what, unit, ours, {beside, name = 'bare page', ratio, more, most} = {}) {
  const [value, limit, goal] =
    ratio !== undefined
      ? [ours / beside, ratio, `at most ${ratio} times`]
      : more !== undefined
        ? [ours - beside, more, `at most ${figure(more, unit)} more`]
        : [ours, most ?? Number.POSITIVE_INFINITY, most === undefined ? '' : `at most ${figure(most, unit)}`]
  const mark = goal ? (value <= limit ? 'ok  ' : 'OVER') : '    '
  const other = beside === undefined ? '' : `${name} ${figure(beside, unit)}, ratio ${(ours / beside).toFixed(2)}`
  console.log(`  ${mark} ${what.padEnd(44)} ${figure(ours, unit).padStart(10)}  ${[other, goal && `(${goal})`].filter(Boolean).join('  ')}`)
}
