/*
 * Times a single tick in an album to which 2,000 pictures were added. All pictures are selected
 * and the list is scrolled until its pages are loaded, so the tick is measured with everything in
 * place and chosen.
 */
import { ALBUM_MODULE } from '../../backend/files/media'
import { addPicture } from '../../backend/files/pictures'
import { PICTURE_FILE } from '../../e2e/support/devices'
import { expect, FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const PICTURES = 2000
const HOUR = 3_600_000

test('album-tick', async ({ app, page }) => {
  const db = app.shops.web
  for (let count = 0; count < PICTURES; count++) {
    const { name, mimeType: type, buffer: bytes } = PICTURE_FILE
    const { id } = addPicture(db, { name, module: ALBUM_MODULE, type, bytes })
    // Sets the pictures an hour apart, going back about 83 days from now.
    db.update('pictures', id, { createTime: Date.now() - count * HOUR })
  }
  // Counted in the table, since the shop may hold media besides those added above.
  const all = db.value<number>('SELECT count(*) FROM media')
  await app.signIn()
  await app.open('eventmenu.brdShopPhotoAlbumGalleryEdit')
  const ticks = app.screen.getByRole('checkbox', { name: /^图片/ })
  await expect(ticks.first()).toBeVisible()

  // Later pages arrive ticked, so the count tells when all are loaded.
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  const list = app.screen.locator('.virtual-list')
  await expect(async () => {
    // A jump to the end makes the list load on, so it is repeated until the bar shows the full
    // count.
    await list.evaluate((box) => box.scrollTo(0, box.scrollHeight))
    expect(await app.screen.locator('.selection-bar').innerText()).toContain(`已选 ${all}`)
  }).toPass({ intervals: [50], timeout: 60_000 })
  await list.evaluate((box) => box.scrollTo(0, 0))
  await app.settle()
  await slowDown(page)

  const { tick } = await medians({ tick: () => tapToPainted(ticks.nth(1)) })
  report({
    ratio: tick / FRAME,
    atMost: 2,
    what: `${tick.toFixed(0)} ms from a tick to painted among ${all} pictures, in frames`,
  })
})
