/*
 * Uploads pictures the way a browser form would, first asking for a signed form and then posting
 * the file with it, and checks what is served, refused and permitted. The tests share one shop,
 * and most go through upload().
 */
import { expect, it } from 'vitest'
import type { LibraryPicture, UploadForm } from '@/foundation/services/pictures/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { type Answer, testShop } from '../testShop'

const PNG = Uint8Array.of(0x89, 0x50, 0x4e, 0x47, 0, 0xff)
const { app, asOwner, asSalesperson, db } = testShop()

/**
 * Changes are spread last, so a test can spoil a single field of an otherwise valid form.
 */
async function upload(changes: Record<string, string | Blob> = {}) {
  const path = '/admin/file/img/getUploadUrl.ac?module=goodsAlbum&fileName=a.jpg'
  const { host, policy, signature, storeName } = (await asOwner<Envelope<UploadForm>>(path)).object
  const fields = { policy, signature, key: storeName, file: new Blob([PNG]), ...changes }
  const body = new FormData()
  for (const [name, value] of Object.entries(fields)) body.append(name, value)
  const reply: Answer<Envelope<LibraryPicture>> = await (
    await app.request(host, { method: 'POST', body })
  ).json()
  return reply
}

it.each(['', '@!goodalbum', '?x-oss-process=image/resize,h_300'])(
  'serves an uploaded picture with the ending "%s"',
  async (ending) => {
    // The ending is added to the finished address, and the bytes must come back unaltered with
    // each one.
    const served = await app.request((await upload()).object.url + ending)
    expect(served.headers.get('Content-Type')).toBe('image/png')
    expect(new Uint8Array(await served.arrayBuffer())).toEqual(PNG)
  },
)

it('sends lists a small PNG of a drawing', async () => {
  const url = db.value<string>("SELECT url FROM pictures WHERE type = 'image/svg+xml'")
  const served = await app.request(`${url}@!goodalbum`)
  // In a PNG the letters stand at bytes 1 to 3 and the width at byte 16, so this checks for a
  // picture 168 pixels wide.
  const png = Buffer.from(await served.arrayBuffer())
  expect([png.toString('latin1', 1, 4), png.readUInt32BE(16)]).toEqual(['PNG', 168])
})

// The last case exceeds 10M by just the few bytes of PNG.
it.each([
  ['上传凭证无效', { signature: btoa('x'.repeat(32)) }],
  ['上传凭证已失效，请重试', { key: 'goodsAlbum/other' }],
  ['只能上传图片', { file: new Blob(['<svg onload="alert(1)"/>']) }],
  ['图片大小不能大于10M', { file: new Blob([PNG, new Uint8Array(10 * 1024 * 1024)]) }],
])('refuses with %s', async (content, changes) => {
  expect(await upload(changes)).toMatchObject({ statusCode: 0, content })
})

it.each([
  ['wechatShopQrcodeTransferAlbum', 0],
  ['goodsAlbum', 1],
])('lets a salesperson upload for %s: %i', async (module, statusCode) => {
  // Only the form is requested here, as permission is already decided at that point.
  const path = `/admin/file/img/getUploadUrl.ac?module=${module}&fileName=a.jpg`
  expect(await asSalesperson(path)).toMatchObject({ statusCode })
})
