/** A page in the background paints nothing, and is not waited for longer than this. */
const PATIENCE_MS = 200

/** For work that the user does not see, and that should not hold up what she is about to see. */
export function nextPaint(): Promise<void> {
  return new Promise((goOn) => {
    requestAnimationFrame(() => setTimeout(goOn))
    setTimeout(goOn, PATIENCE_MS)
  })
}
