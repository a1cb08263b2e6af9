/**
 * 1 when `a` is newer, -1 when it is older, else 0. Only the parts that both have count, unless
 * `complete` is set: then 5.31 is older than 5.31.1.
 */
export function versionCompare(
  a: string | number,
  b: string | number,
  complete = false,
): -1 | 0 | 1 {
  const left = String(a).split('.')
  const right = String(b).split('.')
  const count = (complete ? Math.max : Math.min)(left.length, right.length)
  for (let index = 0; index < count; index++) {
    const difference = parseInt(left[index] ?? '0', 10) - parseInt(right[index] ?? '0', 10)
    if (difference > 0) return 1
    if (difference < 0) return -1
  }
  return 0
}
