/*
 * Times a change of one row's import kind among 500 goods of an upstream order. The order is
 * inserted into the database, and the path this gives is opened in the import screen. Each round
 * opens the choices, lets the window settle and then times the tap until the sums are painted.
 */
import { writeSetting } from '../../backend/frame/settings'
import { insertUpstreamOrder, type SoldGoods } from '../../backend/purchases/scanImport/upstream'
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

const goods = Array.from({ length: 500 }, (_, index): SoldGoods => ({
  goodsSn: `UP${index}`,
  name: `上游商品${index + 1}号`,
  units: [{ unit: '个', rate: 1, barCode: '', quantity: 3, price: 1.25, salePrice: 2 }],
}))

test('import-500', async ({ app, page }) => {
  const db = app.shops.web
  writeSetting(db, 'scanImportRule', 'matchGoodsSn')
  const path = insertUpstreamOrder(db, { ordersSn: 'XS500', otherCost: 0, discountPrice: 0, goods })
  await app.signIn()
  await app.open('eventmenu.scanImportGoods', { shortUrl: app.address + path })
  const kind = app.screen
    .getByRole('region', { name: '上游商品2号' })
    .getByRole('button', { name: '导入方式' })
  await kind.waitFor()
  await slowDown(page)

  let isLeftOut = false
  const { tap } = await medians({
    async tap() {
      // Rounds alternate: the first leaves the item out and waits for 499, the second takes it in
      // again and waits for 500. Thus each tap changes the awaited text.
      isLeftOut = !isLeftOut
      await kind.click()
      const choice = app.window.getByText(isLeftOut ? '不导入' : '新增商品')
      await choice.waitFor()
      await app.settle()
      return tapToPainted(choice, { selector: '.sums', text: `尝试收藏${isLeftOut ? 499 : 500}个` })
    },
  })

  report({
    ratio: tap / FRAME,
    atMost: 2,
    what: `${tap.toFixed(0)} ms from a tap on a row's import kind to painted among 500 goods, in frames`,
  })
})
