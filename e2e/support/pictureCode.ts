import { expect, type Page } from '@playwright/test'
import { codeInPicture } from '../../backend/frame/pictureCode'

/** Reads the picture code that is shown, and types it. */
export async function typePictureCode(page: Page) {
  const picture = page.getByRole('button', { name: '换一张验证码' }).locator('img')
  await expect(picture).toBeVisible()
  const code = codeInPicture((await picture.getAttribute('src')) ?? '')
  await page.getByRole('textbox', { name: '图片验证码' }).fill(code)
}
