/** All places and sizes are pixels of the finished picture. */
export type Box = readonly [x: number, y: number, width: number, height: number]
export type Square = readonly [x: number, y: number, side: number]
export type Circle = readonly [x: number, y: number, radius: number]

export interface TextShape {
  kind: 'text'
  text: string
  /** Its anchor, on the baseline. */
  at: readonly [x: number, y: number]
  size: number
  colour?: string
  family?: string
  isBold?: boolean
  align?: 'center' | 'right'
  /** A longer text ends in an ellipsis. */
  maxWidth?: number
}

export type Shape =
  | TextShape
  | { kind: 'fill'; box: Box; colour: string }
  | { kind: 'disc'; circle: Circle; colour: string }
  /** `spare` stands in for a picture that does not load and that the poster can do without. */
  | { kind: 'picture'; url: string; spare?: string; box: Box }
  /** The square at the picture's top left, cut to a circle. */
  | { kind: 'logo'; url: string; square: Square }
  /** A ready-made code, or where there is none or it does not load, a QR code of `text`. */
  | { kind: 'code'; square: Square; text?: string; url?: string; clip?: Circle }
  /** Outlined words in a row, as many as fit. */
  | { kind: 'labels'; texts: string[]; box: Box; size: number }

/** Its shapes are painted in order, on white. */
export interface Poster {
  width: number
  height: number
  shapes: (Shape | false)[]
}

/** A poster that is as high as its picture needs. */
export interface PosterAroundPicture {
  url: string
  width: number
  /** Is given the picture's height at that width. The picture stands at the top. */
  arrange(pictureHeight: number): Omit<Poster, 'width'>
}

export type PosterLayout = Poster | PosterAroundPicture

/** A title in one or two lines of `lineWidth` Chinese characters; a Latin letter is half as wide. */
export function titleLines(text: string, lineWidth: number): string[] {
  if (text.length <= lineWidth) return [text]
  let width = 0
  let second: number | undefined
  for (let position = 0; position < text.length; position++) {
    width += text.charCodeAt(position) > 0xff ? 2 : 1
    if (second === undefined && width >= 2 * lineWidth) {
      if (position === text.length - 1) return [text]
      second = position
    } else if (width >= 4 * lineWidth) {
      return [text.slice(0, second), `${text.slice(second, position - 1)}...`]
    }
  }
  if (second === undefined && width === text.length) return [text]
  return [text.slice(0, second ?? lineWidth), text.slice(second ?? lineWidth)]
}
