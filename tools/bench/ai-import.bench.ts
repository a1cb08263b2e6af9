/*
 * Times how long a tap on a row's plus button takes to be painted in an imported order of 300
 * rows. The goods reach the screen as parameters, and the page is slowed down once the row is
 * there. The median is reported in frames, of which 2 are allowed.
 */
import { FRAME, medians, report, slowDown, tapToPainted, test } from './support'

/** Every third row begins a new goods item, so the list has heads, rows and feet. */
const goodsList = Array.from({ length: 300 }, (_, index) => ({
  goodsName: `单据商品${Math.floor(index / 3) + 1}`,
  propertyName: `规格${(index % 3) + 1}`,
  goodsSn: '',
  barCode: '',
  unitName: '件',
  quantity: 5,
  price: 12.5,
}))

test('ai-import', async ({ app, page }) => {
  await app.signIn()
  await app.open('eventmenu.aiScanStoreInOrderDetails', {
    thirdPartyImport: {
      replyGoodsList: [],
      goodsList,
      ruledGoodsList: [],
      bindAttrs: [],
      supplierName: '',
      orderRemark: '',
      fromPage: '',
    },
  } as never)
  const row = app.screen.getByRole('group', { name: '规格1 · 件' }).first()
  const more = row.getByRole('button', { name: '增加' })
  await more.waitFor()
  await slowDown(page)

  // Runs along with the quantity on the row: the first tap waits for 6, the next for 7.
  let quantity = 5
  const { tap } = await medians({
    tap: () => tapToPainted(more, { selector: '.quantity', text: String(++quantity) }),
  })

  report({
    ratio: tap / FRAME,
    atMost: 2,
    what: `${tap.toFixed(0)} ms from a changed quantity to painted among 300 rows, in frames`,
  })
})
