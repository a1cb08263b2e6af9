/*
 * Asks for the link of a seeded sale as the owner, opens the page behind it without signing in,
 * and then asks for the link of a return.
 */
import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { ShareLinkReply } from '@/foundation/services/sharing/shareLinks'
import { testShop } from '../../testShop'
import { fixedOrderSn } from '../seed/fixedSales'

it('shows a shared sale to whoever has its link, with outside texts as text', async () => {
  const { db, app, asOwner } = testShop()
  // Markup in the company's name shows whether the page escapes it.
  db.run("UPDATE company SET comName = '<b>店'")
  const sn = db.value<string>("SELECT ordersSn FROM documents WHERE kind = 'sale'")
  const linkOf = (number = sn) =>
    asOwner<Envelope<ShareLinkReply>>(`/admin/share/getDocumentationUrl.ac?sn=${number}&type=1`)
  const { object } = await linkOf()

  const page = await (await app.request(object.shareLink ?? '')).text()
  expect(page).toContain(sn)
  expect(page).toContain('&lt;b&gt;店')
  expect(object.shareLink).toContain(`?sn=${sn}&uuid=`)
  expect((await app.request('/share/page/0')).status).toBe(404)

  // The link is asked for with type=1 here too, yet the title must be that of a return.
  const returned = await linkOf(fixedOrderSn(db, 'returned'))
  expect(returned.object.shareTitle).toContain('销售退货单')
})
