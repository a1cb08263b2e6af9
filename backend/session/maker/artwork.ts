/*
 * Draws the maker's pictures on request instead of storing them. `artwork` packs shape, words and
 * palette into a query, and the endpoint reads the same query to build an SVG. Both sides must
 * agree on the parameter names and on the path.
 */
import { html } from 'hono/html'
import { openEndpoint } from '../../frame/area'

const SIZES = {
  slide: { width: 720, height: 200 },
  strip: { width: 720, height: 112 },
  popup: { width: 600, height: 720 },
  page: { width: 780, height: 1688 },
  float: { width: 120, height: 120 },
}

export type Shape = keyof typeof SIZES

/** From the light to the deep end of a ground, with the colour of what is written on it. */
const PALETTES = [
  ['#dcf7f5', '#9fe6e3', '#06494a'],
  ['#fff3dc', '#ffd9a0', '#6b3a00'],
  ['#e7edff', '#bccbff', '#1f2f73'],
] as const

const PATH = '/cdn/res/artwork.svg'

/** The address of a picture that the maker has drawn, without its scheme as the cloud gives it. */
export function artwork(origin: string, shape: Shape, title: string, note = '', palette = 0) {
  const query = new URLSearchParams({ shape, title, note, palette: String(palette) })
  // Dropping the scheme leaves an address that starts with two slashes, so a caller that needs a
  // full one must resolve it against the origin.
  return `${origin.replace(/^https?:/, '')}${PATH}?${query}`
}

export const artworkEndpoint = openEndpoint(PATH, ({ input }) => {
  // An unknown shape is left undefined and drawn as a slide; a palette out of range likewise falls
  // back to the first.
  const shape = Object.keys(SIZES).find((name): name is Shape => name === input.text('shape'))
  const { width, height } = SIZES[shape ?? 'slide']
  const [light, deep, ink] = PALETTES[input.number('palette') ?? 0] ?? PALETTES[0]
  const isWide = width > height
  // A slide gets min(42, 60) = 42 and a strip 33.6. A float is square, so it counts as not wide
  // and gets max(28, 10.9) = 28.
  const size = isWide ? Math.min(42, height * 0.3) : Math.max(28, width / 11)
  const note = input.text('note')
  const [x, anchor] = isWide ? [32, 'start'] : [width / 2, 'middle']
  // With a note the title moves up to make room: on a slide its baseline is 95.8 and the note's is
  // 142. Alone it sits at 114.7.
  const y = height / 2 + size * (note ? -0.1 : 0.35)
  const drawing = html`<svg
    xmlns="http://www.w3.org/2000/svg"
    width="${width}"
    height="${height}"
    font-family="sans-serif"
    text-anchor="${anchor}"
  >
    <rect width="100%" height="100%" rx="${shape === 'float' ? 60 : 0}" fill="${light}" />
    <g fill="${deep}" opacity="${shape === 'float' ? 0 : 0.7}">
      <circle cx="${width * 0.9}" cy="${height}" r="${width * 0.2}" />
      <circle cx="${width * 0.72}" cy="${height * 0.1}" r="${width * 0.07}" />
    </g>
    <g fill="${ink}">
      <text x="${x}" y="${y}" font-size="${size}" font-weight="bold">${input.text('title')}</text>
      <text x="${x}" y="${y + size * 1.1}" font-size="${size * 0.62}">${note}</text>
    </g>
  </svg>`
  return new Response(String(drawing), { headers: { 'Content-Type': 'image/svg+xml' } })
})
