import { roundHalfUp } from '@/foundation/core/numbers/exact'

const WIDTH_TO_HEIGHT = 0.56

/** The largest box of the guide pictures' shape that fits the web view, in its middle. */
export function pictureBox(viewWidth: number, viewHeight: number) {
  const width = Math.min(viewWidth, roundHalfUp(viewHeight * WIDTH_TO_HEIGHT, 2))
  const height = width < viewWidth ? viewHeight : roundHalfUp(width / WIDTH_TO_HEIGHT, 2)
  const marginTop = roundHalfUp((viewHeight - height) / 2, 2)
  return { width: `${width}px`, height: `${height}px`, marginTop: `${marginTop}px` }
}
