/** The size that `base.css` gives the body's texts. */
const USUAL_SIZE = 15

let scale: number | undefined

/** How many times larger than usual the phone's own setting makes all texts. Boxes do not grow with it. */
export function textScale(): number {
  scale ??= parseFloat(getComputedStyle(document.body).fontSize) / USUAL_SIZE
  return Math.max(1, scale)
}
