import { expect, type Page } from '@playwright/test'

/** A scanner that poses as a keyboard reads these codes, one right after the other. */
export async function scanWithGun(page: Page, ...codes: string[]): Promise<void> {
  await page.evaluate(
    (keys) => {
      for (const key of keys) {
        const press = new KeyboardEvent('keydown', { key, bubbles: true, composed: true })
        document.activeElement?.dispatchEvent(press)
      }
    },
    codes.flatMap((code) => [...code, 'Enter']),
  )
}

/** Answers the panel that stands in for the camera. */
export async function showToCamera(page: Page, code: string): Promise<void> {
  const field = page.locator('.screen--shown [data-takes-codes]').last()
  await expect(field).toBeVisible()
  await field.fill(code)
  await field.press('Enter')
}

const GREEN_DOT =
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAIAAACQd1PeAAAADElEQVR4nGMwPn0GAAL/Actli8iRAAAAAElFTkSuQmCC'

export const PICTURE_FILE = {
  name: 'photo.png',
  mimeType: 'image/png',
  buffer: Buffer.from(GREEN_DOT, 'base64'),
}

/** Runs the tap that opens the camera or the album, and picks the files there. */
export async function choosePictures(
  page: Page,
  tap: () => Promise<void>,
  files = [PICTURE_FILE],
): Promise<void> {
  const [chooser] = await Promise.all([page.waitForEvent('filechooser'), tap()])
  await chooser.setFiles(files)
}
