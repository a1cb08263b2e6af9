import { SVG } from './raster'

/** Text sizes count on a picture of this width. */
const WIDTH = 800
const MARGIN = 16

/** Height by width. A picture whose size is not found is taken for a square. */
function proportionOf(bytes: Buffer, type: string): number {
  if (type === SVG) {
    const [, width, height] = /viewBox="\S+ \S+ (\S+) (\S+)"/.exec(bytes.toString()) ?? []
    return Number(height) / Number(width) || 1
  }
  if (bytes.length > 24 && bytes.toString('latin1', 1, 4) === 'PNG')
    return bytes.readUInt32BE(20) / bytes.readUInt32BE(16)
  // A JPEG is a row of segments, and the one that starts the frame holds the size.
  for (
    let at = 2;
    at + 9 < bytes.length && bytes[at] === 0xff;
    at += 2 + bytes.readUInt16BE(at + 2)
  ) {
    if ([0xc0, 0xc1, 0xc2].includes(bytes.readUInt8(at + 1)))
      return bytes.readUInt16BE(at + 5) / bytes.readUInt16BE(at + 7)
  }
  return 1
}

const escaped = (text: string) =>
  text.replace(/\p{Cc}/gu, '').replace(/[<>&]/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** One step such as "watermark,text_…,size_50,g_se,y_55". */
function drawStep(step: string, height: number): string {
  const said = (name: string) => new RegExp(`,${name}_([^,]*)`).exec(step)?.[1] ?? ''
  const size = Number(said('size')) || 40
  const gravity = said('g') || 'se'
  const inset = MARGIN + (Number(said('y')) || 0)
  const middle = height / 2 + size / 3 - (Number(said('voffset')) || 0)
  const y = gravity.startsWith('n')
    ? inset + size
    : gravity.startsWith('s')
      ? height - inset
      : middle
  const [x, anchor] = /w$|west/.test(gravity)
    ? [MARGIN, 'start']
    : /e$|east/.test(gravity)
      ? [WIDTH - MARGIN, 'end']
      : [WIDTH / 2, 'middle']
  const color = /^[\da-f]{6}$/i.test(said('color')) ? said('color') : '000000'
  const shadow = Number(said('shadow')) ? 'text-shadow: 2px 2px 4px #0008' : ''
  const text = Buffer.from(said('text'), 'base64url').toString()
  return `<text x="${x}" y="${y}" text-anchor="${anchor}" font-family="sans-serif" font-size="${size}" fill="#${color}"
    opacity="${(Number(said('t')) || 100) / 100}" style="${shadow}">${escaped(text)}</text>`
}

/**
 * The picture under the texts that the operation names, or nothing when it names none. It is a
 * drawing, as the stand-in has no Chinese font and the browser has.
 */
export function withWatermark(bytes: Buffer, type: string, operation: string): string | undefined {
  const steps = operation.split('/').filter((step) => step.startsWith('watermark,'))
  if (steps.length === 0) return undefined
  const height = Math.round(WIDTH * proportionOf(bytes, type))
  const size = `width="${WIDTH}" height="${height}"`
  return `<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 ${WIDTH} ${height}">
    <image ${size} href="data:${type === SVG ? SVG : 'image/jpeg'};base64,${bytes.toString('base64')}"/>
    ${steps.map((step) => drawStep(step, height)).join('')}</svg>`
}
