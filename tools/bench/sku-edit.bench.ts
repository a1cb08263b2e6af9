import type { Database } from '../../backend/frame/database'
import { insertGoods } from '../../backend/goods/seed/insertGoods'
import { FRAME, medians, report, slowDown, test, typeToPainted } from './support'

function namesOf(db: Database, spec: string, count: number): string[] {
  const propertyId = db.insert('specs', { name: spec })
  const groupId = db.insert('specGroups', { propertyId, name: '默认分组' })
  const names = Array.from({ length: count }, (_, index) => `${spec}${index + 1}`)
  for (const name of names) db.insert('specValues', { propertyId, groupId, name })
  return names
}

/** 8 × 5 × 5 SKUs in two units, each with its own prices. */
function insertLargeGoods(db: Database): number | undefined {
  const [patterns, lengths, widths] = [
    namesOf(db, '花', 8),
    namesOf(db, '长', 5),
    namesOf(db, '宽', 5),
  ]
  const variants = patterns.flatMap((pattern) =>
    lengths.flatMap((length) => widths.map((width) => [pattern, length, width])),
  )
  insertGoods(
    db,
    {
      name: '桌布',
      cost: 10,
      units: [
        { unit: '块', price: 20 },
        { unit: '箱', price: 230, rate: 12 },
      ],
      variants,
      spu: { skuPriceEnable: 1 },
    },
    Date.now(),
  )
  return db.value<number>('SELECT max(id) FROM spus')
}

test('sku-edit', async ({ app, page }) => {
  const spuId = insertLargeGoods(app.shops.web)
  await app.signIn()
  await app.open('eventmenu.goodEdit', { spuId })
  await app.screen.getByRole('button', { name: /^销售价/ }).click()
  await slowDown(page)

  const field = app.window.getByRole('textbox', { name: '花1/长1/宽2' })
  let price = 20
  const { typing } = await medians({ typing: () => typeToPainted(field, String(++price)) })

  report({
    ratio: typing / FRAME,
    atMost: 3,
    what: `${typing.toFixed(0)} ms from a typed price to painted among 200 SKUs, in frames`,
  })
})
