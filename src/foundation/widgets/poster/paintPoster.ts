/*
 * Draws a list of shapes on an off-screen canvas and encodes the result. Shapes are first
 * prepared, which loads their pictures and yields a function for each, and then those functions
 * run one after another on the same pen. So no canvas exists until all loading has ended, and a
 * required picture that fails stops the work before anything is drawn. A layout with `arrange`
 * loads its background first, because its shapes depend on the height that comes out.
 */
import { encode } from 'uqr'
import { isOnHost } from '@/foundation/core/domains'
import { RequestError } from '@/foundation/core/http'
import type { Box, Circle, Poster, PosterLayout, Shape, Square, TextShape } from './layout'

type Pen = CanvasRenderingContext2D

const LONGEST_WAIT_MS = 30_000
const LABEL_COLOUR = '#FF7200'

/** A copy that a list has left in the cache came without the permission to be read from a canvas. */
const uncached = (url: string) =>
  !url.startsWith('data:') && isOnHost('ownPictureDomain', url)
    ? `${url}${url.includes('?') ? '&' : '?'}random=${Date.now()}`
    : url

/**
 * Answers undefined for an error and for a timeout alike, and never rejects on them, so a caller
 * can fall back to something else. Whichever comes first settles the promise; a picture that
 * arrives later is ignored.
 */
function tryPicture(url: string): Promise<HTMLImageElement | undefined> {
  const picture = new Image()
  let timer: number
  return new Promise<HTMLImageElement | undefined>((answer) => {
    timer = window.setTimeout(() => answer(undefined), LONGEST_WAIT_MS)
    picture.onload = () => answer(picture)
    picture.onerror = () => answer(undefined)
    // Has to be set before `src`, which starts the request. A picture from another origin fetched
    // without it would taint the canvas, and `toDataURL` would then throw.
    picture.crossOrigin = 'anonymous'
    picture.src = uncached(url)
  }).finally(() => clearTimeout(timer))
}

function fail(message: string): never {
  throw new RequestError('refused', { message })
}

const loadPicture = async (url: string) =>
  (await tryPicture(url)) ?? fail('图片加载失败，无法生成海报')

function fill(pen: Pen, colour: string, box: Box): void {
  pen.fillStyle = colour
  pen.fillRect(...box)
}

function trace(pen: Pen, circle: Circle): void {
  pen.beginPath()
  pen.arc(...circle, 0, 2 * Math.PI)
}

function clip(pen: Pen, circle: Circle): void {
  trace(pen, circle)
  pen.clip()
}

function paintQrCode(pen: Pen, text: string, [x, y, side]: Square): void {
  const { data, size } = encode(text, { ecc: 'L', minVersion: 4, border: 0 })
  // Whole pixels, or grey seams would show between the modules.
  const edge = (module: number) => Math.round((module * side) / size)
  // Widths differ by a pixel so that neighbours meet exactly. With 33 modules on a side of 100,
  // module 0 spans 0 to 3 and is 3 wide, while module 16 spans 48 to 52 and is 4 wide.
  const extent = (module: number) => edge(module + 1) - edge(module)
  fill(pen, '#fff', [x, y, side, side])
  data.forEach((modules, row) =>
    modules.forEach((isDark, column) => {
      if (isDark) fill(pen, '#000', [x + edge(column), y + edge(row), extent(column), extent(row)])
    }),
  )
}

function write(pen: Pen, shape: TextShape): void {
  const { at, size, colour = '#000', family, isBold, align = 'left', maxWidth = Infinity } = shape
  pen.font = `${isBold ? 'bold ' : ''}${size}px ${family ? `${family}, ` : ''}sans-serif`
  pen.fillStyle = colour
  pen.textAlign = align
  // Spreading splits by code point, so shortening does not cut a surrogate pair in half.
  const letters = [...shape.text]
  let { text } = shape
  // Drops one letter at a time: "abcd" becomes "abc…", then "ab…". Once no letters are left, `pop`
  // gives undefined and the loop ends, even if the lone "…" is still too wide.
  while (pen.measureText(text).width > maxWidth && letters.pop()) text = `${letters.join('')}…`
  pen.fillText(text, ...at)
}

function paintLabels(pen: Pen, texts: string[], [left, top, width, height]: Box, size: number) {
  const radius = 10
  const bottom = top + height
  pen.font = `${size}px sans-serif`
  pen.textBaseline = 'middle'
  pen.fillStyle = pen.strokeStyle = LABEL_COLOUR
  pen.lineWidth = 2
  let x = left
  for (const text of texts) {
    const right = x + pen.measureText(text).width + 2 * radius
    // The first label that would cross the right edge ends the row; shorter ones after it are not
    // tried.
    if (right > left + width) return
    pen.beginPath()
    pen.moveTo(x + radius, top)
    pen.arcTo(right, top, right, bottom, radius)
    pen.arcTo(right, bottom, x, bottom, radius)
    pen.arcTo(x, bottom, x, top, radius)
    pen.arcTo(x, top, right, top, radius)
    pen.stroke()
    pen.fillText(text, x + radius, top + height / 2 + 1)
    x = right + 12
  }
}

/** Loads what the shape needs, and gives the stroke that paints it. */
async function prepare(shape: Shape): Promise<(pen: Pen) => void> {
  switch (shape.kind) {
    case 'text':
      return (pen) => write(pen, shape)
    case 'fill':
      return (pen) => fill(pen, shape.colour, shape.box)
    case 'labels':
      return (pen) => paintLabels(pen, shape.texts, shape.box, shape.size)
    case 'disc':
      return (pen) => {
        trace(pen, shape.circle)
        pen.fillStyle = shape.colour
        pen.fill()
      }
    case 'picture': {
      const { url, spare, box } = shape
      // With a spare, a failure of `url` is tolerated and the spare must load instead. Without
      // one, `url` itself must load.
      const picture = (spare && (await tryPicture(url))) || (await loadPicture(spare ?? url))
      return (pen) => pen.drawImage(picture, ...box)
    }
    case 'logo': {
      const logo = await loadPicture(shape.url)
      const [x, y, side] = shape.square
      // The shorter side fills the square: a logo of 200 by 100 on a side of 50 is drawn 100 by
      // 50. What sticks out to the right or below is cut off by the circle.
      const scale = side / Math.min(logo.width, logo.height)
      return (pen) => {
        clip(pen, [x + side / 2, y + side / 2, side / 2])
        pen.drawImage(logo, x, y, logo.width * scale, logo.height * scale)
      }
    }
    case 'code': {
      // A code picture that does not load is no failure: the code is then painted from `text`, and
      // without text nothing is painted.
      const code = shape.url ? await tryPicture(shape.url) : undefined
      const text = shape.text?.trim()
      const [x, y, side] = shape.square
      if (!code) return (pen) => text && paintQrCode(pen, text, shape.square)
      return (pen) => {
        if (shape.clip) clip(pen, shape.clip)
        pen.drawImage(code, x, y, side, side)
      }
    }
  }
}

/**
 * Paints a poster and gives it as data URLs: a JPEG for each quality, or a PNG for "png". A picture
 * that does not load, and has no spare, ends it with a failure whose message is for the user.
 */
export async function paintPoster<const Forms extends readonly (number | 'png')[]>(
  layout: PosterLayout,
  ...forms: Forms
): Promise<{ [Form in keyof Forms]: string }> {
  const strokes: ((pen: Pen) => void)[] = []
  let poster: Poster
  if ('arrange' in layout) {
    const picture = await loadPicture(layout.url)
    // Keeps the picture's proportions in whole pixels: 1000 by 1501 at a layout width of 750 gives
    // 1125.75, so 1125.
    const height = Math.floor((picture.height * layout.width) / picture.width)
    strokes.push((pen) => pen.drawImage(picture, 0, 0, layout.width, height))
    poster = { width: layout.width, ...layout.arrange(height) }
  } else {
    poster = layout
  }
  // `Promise.all` keeps the order of the shapes whatever loads first, so later shapes still cover
  // earlier ones. Empty entries are skipped.
  strokes.push(...(await Promise.all(poster.shapes.flatMap((one) => (one ? prepare(one) : [])))))

  const { width, height } = poster
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d') ?? fail('无法生成海报')
  // JPEG has no transparency, so unpainted parts would otherwise come out black.
  fill(pen, '#fff', [0, 0, width, height])
  for (const stroke of strokes) {
    // A clip can be undone only by restoring. Without this pair, the circle of a logo would also
    // cut off all shapes after it, and the labels' baseline would shift later text.
    pen.save()
    stroke(pen)
    pen.restore()
  }
  const pictures = forms.map((form) =>
    form === 'png' ? canvas.toDataURL() : canvas.toDataURL('image/jpeg', form),
  )
  // iOS gives all canvases together little memory, and frees a dropped one late.
  canvas.width = 0
  return pictures as { [Form in keyof Forms]: string }
}
