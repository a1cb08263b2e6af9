import type { Page } from '@playwright/test'
import jsQR from 'jsqr'

/** A picture's size, and what a customer's phone would read from the code in it. */
export async function scanPicture(page: Page, address: string) {
  const { width, height, pixels } = await page.evaluate(async (src) => {
    const picture = Object.assign(new Image(), { src })
    await picture.decode()
    const { width, height } = picture
    const pen = new OffscreenCanvas(width, height).getContext('2d')!
    pen.drawImage(picture, 0, 0)
    const { data } = pen.getImageData(0, 0, width, height)
    // As a data URL: a list of millions of numbers takes seconds to hand over.
    const reader = new FileReader()
    reader.readAsDataURL(new Blob([data]))
    await new Promise((done) => (reader.onload = done))
    return { width, height, pixels: String(reader.result) }
  }, address)
  const bytes = Buffer.from(pixels.slice(pixels.indexOf(',') + 1), 'base64')
  return { width, height, text: jsQR(new Uint8ClampedArray(bytes), width, height)?.data }
}
