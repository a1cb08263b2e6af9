import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { ShareLinkReply } from '@/foundation/services/sharing/shareLinks'
import { testShop } from '../../testShop'

it('shows a shared sale to whoever has its link, with outside texts as text', async () => {
  const { db, app, asOwner } = testShop()
  db.run("UPDATE company SET comName = '<b>店'")
  const sn = db.value<string>("SELECT ordersSn FROM documents WHERE kind = 'sale'")
  const path = `/admin/share/getDocumentationUrl.ac?sn=${sn}`
  const { object } = await asOwner<Envelope<ShareLinkReply>>(`${path}&type=1`)

  const page = await (await app.request(object.shareLink ?? '')).text()
  expect(page).toContain(sn)
  expect(page).toContain('&lt;b&gt;店')
  expect(object.shareLink).toContain(`?sn=${sn}&uuid=`)
  expect((await app.request('/share/page/0')).status).toBe(404)
  expect(await asOwner(`${path}&type=2`)).toMatchObject({ statusCode: 0 })
})
