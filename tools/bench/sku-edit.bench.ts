/*
 * Measures the goods editor with 200 SKUs in two ways: a price typed into an open editor, and the
 * opening of the editor itself. Both tests put the same large goods into the database before they
 * sign in. The first is held against the length of a frame, the second against goods with 6 SKUs.
 */
import type { Database } from '../../backend/frame/database'
import { skuIdsOf } from '../../backend/books/catalogue/read'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { insertGoods } from '../../backend/books/catalogue/seed/insertGoods'
import { FRAME, medians, report, slowDown, tapToPainted, test, typeToPainted } from './support'

/**
 * Stores a spec with one group and its numbered values, and returns the names in order, such as 花1
 * to 花8.
 */
function namesOf(db: Database, spec: string, count: number): string[] {
  const propertyId = db.insert('specs', { name: spec })
  const groupId = db.insert('specGroups', { propertyId, name: '默认分组' })
  const names = Array.from({ length: count }, (_, index) => `${spec}${index + 1}`)
  for (const name of names) db.insert('specValues', { propertyId, groupId, name })
  return names
}

/** 8 × 5 × 5 SKUs in two units, each with its own prices. */
function insertLargeGoods(db: Database): number {
  const [patterns, lengths, widths] = [
    namesOf(db, '花', 8),
    namesOf(db, '长', 5),
    namesOf(db, '宽', 5),
  ]
  // The last spec changes fastest: 花1/长1/宽1 is followed by 花1/长1/宽2, up to 8 × 5 × 5 = 200.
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
  // Read straight after the insert, so that the highest id is that of the new goods.
  return db.value<number>('SELECT max(id) FROM spus') ?? 0
}

test('sku-edit', async ({ app, page }) => {
  const spuId = insertLargeGoods(app.shops.web)
  await app.signIn()
  await app.open('eventmenu.goodEdit', { spuId })
  await app.screen.getByRole('button', { name: /^销售价/ }).click()
  await slowDown(page)

  const field = app.window.getByRole('textbox', { name: '花1/长1/宽2' })
  // Raised before each typing, so the field gets 21 first and a different value every round.
  let price = 20
  const { typing } = await medians({ typing: () => typeToPainted(field, String(++price)) })

  report({
    ratio: typing / FRAME,
    atMost: 2,
    what: `${typing.toFixed(0)} ms from a typed price to painted among 200 SKUs, in frames`,
  })
})

test('sku-edit-open', async ({ app, page }) => {
  const db = app.shops.web
  const [largeId = 0] = skuIdsOf(db, [insertLargeGoods(db)])
  await app.signIn()
  await slowDown(page)

  async function openEditor(code: number): Promise<number> {
    await app.open('eventmenu.goodScanMain', { code })
    // The scanned goods are on the screen before the clock starts, so only the way into the editor
    // counts.
    await app.settle()
    const form = { selector: '.screen--shown .form-row', text: '个单品' }
    const time = await tapToPainted(app.screen.getByRole('button', { name: /编辑/ }), form)
    await app.pressBack()
    await app.expectState('eventmenu.goodScanMain')
    // Back to the main screen, so that both samples set out from the same place in every round.
    await app.pressBack()
    await app.expectState('eventmenu.main')
    return time
  }
  const { few, many } = await medians({
    few: () => openEditor(GOODS.shirt.id),
    many: () => openEditor(largeId),
  })

  report({
    ratio: many / few,
    atMost: 2,
    what: `${many.toFixed(0)} ms to open 200 SKUs, against ${few.toFixed(0)} ms for 6`,
  })
})
