import { isDropped, sendRequest } from '../http'
import { ServerConfig } from '../serverConfig'
import { uniqueArray } from '../collections/collections'
import type { Picture, Pictures, TableRow } from './types'

/** Enough for a cell, even in print. */
const LONGEST_SIDE = 400

/** A phone has no memory for hundreds of photos that are decoded at once. */
const AT_ONCE = 6

export function readAsDataUrl(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(content)
  })
}

/** Whatever the web view can show becomes a JPEG, which both kinds of file can hold. */
async function toJpeg(image: HTMLImageElement): Promise<Picture | undefined> {
  // A drawing may have no size of its own.
  const [naturalWidth, naturalHeight] = [image.width || LONGEST_SIDE, image.height || LONGEST_SIDE]
  const scale = Math.min(1, LONGEST_SIDE / Math.max(naturalWidth, naturalHeight))
  const [width, height] = [Math.ceil(naturalWidth * scale), Math.ceil(naturalHeight * scale)]
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')
  if (!context) return undefined
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, height)
  context.drawImage(image, 0, 0, width, height)
  const content = await new Promise<Blob | null>((done) => canvas.toBlob(done, 'image/jpeg', 0.85))
  return content ? { content, dataUrl: await readAsDataUrl(content), width, height } : undefined
}

async function loadPicture(address: string): Promise<Picture | undefined> {
  const image = new Image()
  try {
    const file = await sendRequest<Blob>({
      method: 'GET',
      address,
      headers: { Accept: 'image/*' },
      responseType: 'blob',
      timeout: ServerConfig.httpTimeout,
    })
    await new Promise((resolve, reject) => {
      Object.assign(image, { onload: resolve, onerror: reject, src: URL.createObjectURL(file) })
    })
    return await toJpeg(image)
  } catch (error) {
    if (isDropped(error)) throw error
    return undefined
  } finally {
    URL.revokeObjectURL(image.src)
  }
}

/** Fetches each of the rows' pictures once. One that fails leaves its cells empty. */
export async function loadAllImages(
  rows: TableRow[],
  addressOf: (url: string) => string,
  onProgress?: (fraction: number) => void,
): Promise<Pictures> {
  const urls = uniqueArray(rows.flatMap(({ imgUrl }) => (imgUrl ? String(imgUrl) : [])))
  const pictures = new Map<string, Picture>()
  const waiting = [...urls]
  let ended = 0

  async function work() {
    for (let url = waiting.shift(); url; url = waiting.shift()) {
      const picture = await loadPicture(addressOf(url))
      if (picture) pictures.set(url, picture)
      onProgress?.(++ended / urls.length)
    }
  }

  await Promise.all(Array.from({ length: AT_ONCE }, work))
  return pictures
}
