/*
 * Draws one map tile as SVG text, from its zoom, column and row alone.
 */
import { PLACES } from './places'

const SIZE = 256

/** A grid of blocks with the known places on it. A name near the edge shows on both its tiles. */
export function drawTile(zoom: number, column: number, row: number): string {
  // The width of the whole world in pixels at this zoom, in the Web Mercator projection.
  const world = SIZE * 2 ** zoom
  const blocks = Array.from({ length: 16 }, (_, index) => {
    const [x, y] = [index % 4, Math.floor(index / 4)]
    // Counts blocks across tiles, so a tile looks the same each time. In tile 0, 0 the block at 3,
    // 1 gives 34, a multiple of 17, and is a park.
    const isPark = ((column * 4 + x) * 7 + (row * 4 + y) * 13) % 17 === 0
    const fill = isPark ? '#d5ead2' : '#f0eee8'
    return `<rect x="${x * 64 + 3}" y="${y * 64 + 3}" width="58" height="58" rx="4" fill="${fill}"/>`
  })
  // Below zoom 13 no names are drawn.
  const names = PLACES.filter(() => zoom >= 13).map(({ name, lng, lat }) => {
    const x = ((lng + 180) / 360) * world - column * SIZE
    const y =
      (0.5 - Math.atanh(Math.sin((lat * Math.PI) / 180)) / (2 * Math.PI)) * world - row * SIZE
    return `<circle cx="${x}" cy="${y}" r="4"/><text x="${x}" y="${y + 18}">${name}</text>`
  })
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}">
    <rect width="100%" height="100%" fill="#fff"/>${blocks.join('')}
    <g fill="#687078" font-size="11" font-family="sans-serif" text-anchor="middle">${names.join('')}</g>
  </svg>`
}
