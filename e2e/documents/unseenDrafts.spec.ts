/*
 * Checks that a salesperson who may write a document but lacks the right to view that kind can
 * still save her draft, get it back after a reload and complete it. One test body runs for each
 * entry of `EDITORS`, which supplies the right to take away and the steps that differ. The scanned
 * goods show what was restored, and the database shows that all the saves ended in one document.
 */
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../backend/books/seed/fixed'
import type { DocumentRow } from '../../backend/books/types'
import { grantOnly } from '../../backend/session/rights'
import { ACCOUNTS } from '../../backend/session/accounts'
import { SUPPLIERS } from '../../backend/suppliers/seed'
import { ALL_RIGHTS, type Right } from '@/foundation/core/constants/rights'
import type { App } from '../support/app'
import { choose, tap } from '../support/controls'
import { scanWithGun } from '../support/devices'
import { expectKept } from '../support/kept'
import { chooseSupplier } from '../support/purchase'
import { lineOf } from '../support/sale'
import { expect, test } from '../support/test'

const { chips, tissue } = GOODS

interface Editor {
  name: string
  view: Right
  open: (app: App) => Promise<void>
  action: RegExp
  /**
   * Chooses the other side of the document where one is needed. The sale goes without, so the call
   * is optional.
   */
  party?: (app: App) => Promise<void>
}

const EDITORS: Editor[] = [
  {
    name: 'sale',
    view: 'wholesaleOrderView',
    open: (app) => app.open('eventmenu.saleEdit'),
    action: /^出 售/,
  },
  {
    name: 'purchase',
    view: 'purchase',
    open: (app) => app.open('eventmenu.purchaseEdit'),
    party: (app) => chooseSupplier(app, SUPPLIERS.plain),
    action: /^采 购/,
  },
  {
    name: 'transfer',
    view: 'storeTransferOrderView',
    open: (app) => app.open('eventmenu.storeTransferEdit'),
    party: async (app) => {
      await tap(app.screen, /调入仓库/)
      await choose(app, STOREHOUSES.backRoom.name)
    },
    action: /^调 拨/,
  },
]

for (const { name, view, open, party, action } of EDITORS) {
  test(`who may write a ${name} but not view it completes her own draft, also after a crash`, async ({
    app,
    page,
  }) => {
    const db = app.shops.web
    grantOnly(
      db,
      ACCOUNTS.salesperson.id,
      ALL_RIGHTS.filter((right) => right !== view),
    )
    const lastId = db.value<number>('SELECT max(id) FROM documents')
    // Queries anew at each call, so it can be polled, and skips the rows that existed before the
    // test.
    const documents = () => db.all<DocumentRow>('SELECT * FROM documents WHERE id > ?', lastId)
    await app.signIn('salesperson')
    await open(app)
    await party?.(app)
    await scanWithGun(page, chips.barCode)
    await expect(lineOf(app, chips.name)).toBeVisible()
    await tap(app.screen, '草稿')
    await expect(app.toast).toContainText('保存成功！')
    await scanWithGun(page, tissue.barCode)
    // The tissue is added after the draft was saved, so it exists on the device only when the page
    // is reloaded.
    await expectKept(page, tissue.name)

    await page.reload()
    await app.expectState('eventmenu.main')
    await open(app)
    await app.answer('检测到有未保存商品数据', '恢复')
    await expect(lineOf(app, tissue.name)).toBeVisible()
    // Whatever a further save reads again, it goes on without.
    await tap(app.screen, '草稿')
    await expect(app.toast).toContainText('保存成功！')
    // Lets the draft save and what it sets off come to rest, so that the action does not run into
    // it.
    await app.settle()
    await tap(app.screen, action)
    // A single row means that both draft saves and the final action went to the same document. A
    // second one would show that the link to the draft was lost in the reload.
    await expect.poll(documents).toMatchObject([{ state: 2 }])
  })
}
