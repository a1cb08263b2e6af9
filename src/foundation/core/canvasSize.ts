/** What the canvas of every phone can hold. A larger one stays blank without an error. */
const MOST_PIXELS = 4096 * 4096
const LONGEST_SIDE = 32_000

/** A long picture is drawn smaller rather than not at all. */
export function fittingScale(width: number, height: number, wanted = 2): number {
  const bySide = LONGEST_SIDE / Math.max(width, height, 1)
  const byArea = Math.sqrt(MOST_PIXELS / Math.max(width * height, 1))
  return Math.min(wanted, bySide, byArea)
}
