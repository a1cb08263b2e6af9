/*
 * Runs the goods dictionaries through their endpoints as owner or salesperson, and looks into the
 * database where a reply does not tell enough. Each test builds its own shop, so changes do not
 * reach the next one. The cases cover moving categories, specs and their values, deletions,
 * version numbers and barcode rules. Rows to work on are mostly picked by query from the shop's
 * own data.
 */
import { expect, test } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import type { Category } from '@/domain/goods/types'
import type { BarcodeRules } from '@/domain/goods/types/barcodeRules'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { testShop } from '../../testShop'

const PATH = '/admin/inner/goods'
const BARCODES = '/admin/system/barcodeconfig'

test('a branch of categories moves as a whole, but never below itself', async () => {
  const { db, asOwner } = testShop()
  const save = (category: object) => asOwner(`${PATH}/category/categorySaveOrUpdate.ac`, category)
  async function create(category: Pick<Category, 'name' | 'pid'>) {
    await save(category)
    // The save does not return the new row, so the highest id finds it.
    return db.get<Category>('SELECT * FROM categories ORDER BY id DESC')!
  }
  const top = await create({ name: '五金', pid: 0 })
  // Parent and child may share a name, as names are compared only within one parent. The next
  // save, a second 五金 beside the child, is refused.
  const child = await create({ name: '五金', pid: top.id })

  expect((await save({ name: '五金', pid: top.id })).content).toBe('分类名称已存在！')
  for (const pid of [top.id, child.id]) {
    expect((await save({ ...top, name: '工具', pid })).content).toContain('不能把分类移到')
  }
  // The top category goes from level 0 to 1, and its child, which is not sent, must follow from 1
  // to 2.
  await save({ ...top, pid: 1 })
  expect(db.value('SELECT level FROM categories WHERE id = ?', child.id)).toBe(2)
})

test('spec values that come in a batch without a group are listed all the same', async () => {
  const { db, asOwner } = testShop()
  // Inserted directly, so the spec has no group yet when its values arrive.
  const propertyId = db.insert('specs', { name: '款式', defaultType: 0 })
  const values = ['长袖', '短袖'].map((name) => ({ propertyId, name, defaultType: 0, status: 1 }))
  const send = (action: string) =>
    asOwner(`${PATH}/property-value/batchPropertyValue${action}.ac`, values)
  expect(await send('NameIsUnique')).toMatchObject({ object: true })
  expect(await send('Save')).toMatchObject({ object: [{ name: '长袖' }, { name: '短袖' }] })
  expect(await send('NameIsUnique')).toMatchObject({ object: false })
  // The join counts only values whose group belongs to this spec. A value saved without a group
  // would be missing from the 2.
  const sql =
    'SELECT count(*) FROM specValues JOIN specGroups g ON g.id = groupId WHERE g.propertyId = ?'
  expect(db.value(sql, propertyId)).toBe(2)
})

test('what is in use cannot be deleted, and a salesperson changes nothing', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const used = (sql: string) => db.value<number>(sql)
  const valueId = used('SELECT propertyValueId FROM skuSpecValues')
  // The ids are taken from rows that refer to them, so each entry is surely in use. For categories
  // that is the highest pid, a category with a child.
  const deletions = {
    'goods/bland/blandDelete': { id: used('SELECT max(blandId) FROM spus') },
    'goods/unit/unitDelete': { id: used('SELECT max(unitId) FROM goodsUnits') },
    'goods/category/categoryDelete': { id: used('SELECT max(pid) FROM categories') },
    'goods/property/propertyBatchDelete': { ids: [1] },
    'goods/property-value-group/propertyValueGroupDelete': { id: 1 },
    'goods/property-value/propertyValueDelete': { id: valueId },
  }
  for (const [action, sent] of Object.entries(deletions)) {
    const path = `/admin/inner/${action}.ac`
    // The action is passed as the message, so a failure names the deletion it came from.
    expect((await asOwner(path, sent)).content, action).toContain('不能删除已被使用的')
    expect((await asSalesperson(path, sent)).content, action).toContain('权限不足')
  }
})

test('only a real rename of a spec raises the versions, and only of the SKUs that use it', async () => {
  const { db, asOwner } = testShop()
  const versionOf = (id: number) =>
    db.value('SELECT optimisticLockVersion FROM skus WHERE id = ?', id)
  const coloured = Number(db.value('SELECT goodsId FROM skuSpecValues WHERE propertyId = 1'))

  // The spec already has this name, so saving it must leave the version at 0.
  await asOwner(`${PATH}/property/propertyUpdate.ac`, { id: 1, name: '颜色', defaultType: 1 })
  expect(versionOf(coloured)).toBe(0)
  await asOwner(`${PATH}/property/propertyUpdate.ac`, { id: 1, name: '色号', defaultType: 1 })
  // The second SKU does not use the spec and shows that the rename touches no others.
  expect([versionOf(coloured), versionOf(GOODS.chips.id)]).toEqual([1, 0])
})

test('a value cannot leave a goods item once a SKU with it is on a document', async () => {
  const { db, asOwner } = testShop()
  // Opening stock is left out, so the SKU found stands on some other kind of document.
  const sold = db.get<{ spuId: number; valueId: number }>(
    `SELECT spuId, propertyValueId AS valueId FROM documentLines
     JOIN documents ON documents.id = documentId AND kind != 'openingStock'
     JOIN skuSpecValues USING (goodsId) JOIN skus ON skus.id = goodsId`,
  )
  const check = (valueId?: number) =>
    asOwner(`${PATH}/property-value/propertyValueCheckIds.ac`, { ...sold, idList: [valueId] })
  expect((await check(sold?.valueId)).content).toContain('已有业务数据')
  // An id that no document line uses passes; 1 is the status of success.
  expect((await check(9999)).statusCode).toBe(1)
})

test('missing barcodes are filled with distinct codes, and stale rules are refused', async () => {
  const { db, asOwner } = testShop()
  // Makes sure that at least one unit lacks a code, whatever the shop starts with.
  db.run(`UPDATE goodsUnits SET barCode = NULL WHERE goodsId = ?`, GOODS.chips.id)
  const count = (sql: string) => db.value<number>(`SELECT ${sql} FROM goods`)
  const lacking = count(`sum(barCode = '')`)

  const { object: counts } = await asOwner(`${BARCODES}/autoAddBarcode.ac`)
  expect(counts).toEqual({ applyCount: lacking, totalCount: lacking })
  // DISTINCT does not count NULL, so 0 rules out both a double and a missing code.
  expect(count('count(*) - count(DISTINCT barCode)')).toBe(0)

  const rules = await asOwner<Envelope<BarcodeRules>>(`${BARCODES}/spuSkuBarcodeConfigGet.ac`)
  const save = () => asOwner(`${BARCODES}/spuSkuBarcodeConfigSaveOrUpdate.ac`, rules.object)
  // Both saves send the version that was read once. The first raises the stored one, so the second
  // is stale and gets 1404.
  expect([(await save()).statusCode, (await save()).statusCode]).toEqual([1, 1404])
})
