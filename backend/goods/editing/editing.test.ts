/*
 * Tests the saving of goods from end to end, with the draft rules of the editor on one side and
 * the endpoints and tables of a test shop on the other. `editorOfShop` supplies the steps: `load`
 * turns stored goods into a draft, `save` sends a draft back, and `sell` and `order` create uses
 * that must block later changes. The tests alter a draft in between and then look at the reply,
 * the reloaded detail or the database. A `statusCode` of 1 means that the request was accepted.
 */
import { toSpuDetail } from '@/domain/goods/api/records'
import type { SpuReply } from '@/domain/goods/types/wire'
import { describe, expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { copyOfDraft, draftOfStored } from '@/domain/goods/rules/draft/draftOfStored'
import type { GoodsDraft } from '@/domain/goods/rules/draft/goodsDraft'
import { toGoodsSpuInfo } from '@/domain/goods/rules/draft/goodsRecord'
import { mergeDrafts } from '@/domain/goods/rules/draft/mergeDrafts'
import { relateToSku } from '@/domain/goods/rules/draft/skuMatrix'
import {
  chooseUnit,
  MAIN_UNIT,
  removeUnit,
  setStepRate,
  toUnitRows,
  withTrueRates,
} from '@/domain/goods/rules/unitChain'
import { fillBlankPrices, withPrice } from '@/domain/goods/rules/unitPrices'
import type { SkuDetail, SkuItem } from '@/domain/goods/types'
import type { UnitRelation } from '@/domain/goods/types/units'
import { bookDocument } from '../../books/documents'
import { readStock } from '../../books/stock'
import { DIRECTION } from '../../books/types'
import { ACCOUNTS } from '../../session/accounts'
import { publishGoods } from '../posts'
import { testShop } from '../../testShop'
import { findGoods, readSku } from '../../books/catalogue/read'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'

function editorOfShop() {
  const { db, asOwner, asSalesperson } = testShop()
  const detail = async (spuId: number) =>
    toSpuDetail(
      (await asOwner<Envelope<SpuReply>>('/admin/inner/v2/goods/getSpuDetail.ac', { spuId }))
        .object ?? {},
    )

  // Takes two requests: the goods detail, and the unit relations, which are asked for by the
  // number of the first unit. `toUnitRows` joins both into the unit rows of the draft.
  async function load(spuId: number) {
    const spu = await detail(spuId)
    const { unitList } = spu.spuQueryVO
    const chain = await asOwner<Envelope<UnitRelation[]>>(
      '/admin/inner/goods/unit/related/getAllGoodsUnitRelated.ac',
      { goodsSn: unitList[0]!.goodsSn },
    )
    return draftOfStored(spu, toUnitRows(unitList, chain.object ?? []))
  }

  // A draft without a `spuId`, such as a copy, is inserted; any other is an update. `as` picks the
  // account that sends it, the owner unless told otherwise.
  const save = (draft: GoodsDraft, as = asOwner) =>
    as<Envelope<SkuItem[]>>(
      draft.spuId ? '/admin/inner/v2/goods/spuUpdate.ac' : '/admin/inner/v2/goods/spuInsert.ac',
      toGoodsSpuInfo(draft, [1]),
    )

  // Books the sale straight into the books, without an endpoint: one unit leaves storehouse 1.
  function sell(goodsId: number, unitId: number, rate: number) {
    const lines = [{ goodsId, unitId, rate, unitQuantity: 1, direction: DIRECTION.out }]
    bookDocument(db, { kind: 'sale', storehouseId: 1, lines }, ACCOUNTS.owner)
  }

  /** Adds it to what a buyer has ordered in the micro-shop. */
  function order(goodsId: number, unitId: number, rate: number) {
    // The line is added to the newest order already in the shop, so the shop must start with at
    // least one.
    const orderId = db.value<number>('SELECT max(id) FROM memberOrders')
    const price = { price: 1, truePrice: 1 }
    db.insert('memberOrderLines', { orderId, goodsId, unitId, rate, unitQuantity: 1, ...price })
  }

  return { db, asOwner, asSalesperson, detail, load, save, sell, order }
}

describe('saving goods', () => {
  it.each(['water', 'candle', 'milk', 'tissue', 'shirt'] as const)(
    'leaves %s as it was when nothing was touched',
    async (name) => {
      const { db, detail, load, save } = editorOfShop()
      const { spuId } = GOODS[name]
      // Gives a warning level to one shirt SKU only. A save that spread it to the other SKUs, or
      // lost it, would change the state compared below.
      db.run('UPDATE skus SET warnNumberLow = 3 WHERE id = ?', GOODS.shirt.skuIds[2])
      db.update('spus', spuId, { description: '<p>介绍</p>', postContent: '上新' })
      publishGoods(db, spuId)
      db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE id = ?', GOODS[name].id)
      // These fields may differ after a save, so they are zeroed in both snapshots. A difference
      // in any other field fails the test.
      const CHANGING = ['optimisticLockVersion', 'updateTime', 'imgUrl']
      const state = async () =>
        JSON.stringify(await detail(spuId), (key, value) => (CHANGING.includes(key) ? 0 : value))
      const before = await state()
      expect((await save(await load(spuId))).statusCode).toBe(1)
      expect(await state()).toBe(before)
    },
  )

  it('sends each SKU with the id of its own extra record, and a copy with none', async () => {
    const spu = await editorOfShop().detail(GOODS.shirt.spuId)
    // Moves the extra ids away from the SKU ids, so that sending the wrong one of the two cannot
    // pass unnoticed.
    for (const { goodsVO, goodsExtraVO } of spu.goodsSkuList) goodsExtraVO.id = goodsVO.id + 5000
    const draft = draftOfStored(spu, toUnitRows(spu.spuQueryVO.unitList, []))
    const sent = (edited: GoodsDraft) => toGoodsSpuInfo(edited, []).goodsSkuInsertDTOList
    expect(sent(draft).map(({ goodsExtra }) => goodsExtra.id)).toEqual(
      draft.selectedSpecList.map(({ id }) => id! + 5000),
    )
    // A copy must not point at the extra record of the goods it was taken from.
    expect(sent(copyOfDraft(draft))[0]?.goodsExtra.id).toBeNull()
  })

  it('saves each unit of a SKU with its own client price', async () => {
    const { db, load, save } = editorOfShop()
    const draft = await load(GOODS.shirt.spuId)
    // Adds a second unit of rate 10 to goods that so far are sold by the main unit.
    const box = { key: 1, unitId: GOODS.water.box.unitId, unitName: '箱', switchKey: 0 }
    draft.unitList.push({ ...box, rate: 10, switchRate: 10 })
    draft.isOpenSingle = true
    const sku = draft.selectedSpecList[0]!
    // Sets 0 for the main unit and 500 for the box under the same client item. The 0 has to come
    // back as a price that was set, not as a missing one.
    sku.units = withPrice(withPrice(sku.units, 0, 1, 0), 1, 1, 500)
    await save(draft)
    expect(readSku(db, sku.id!).goodsClientItemList.map(({ price }) => price)).toEqual([0, 500])
  })

  it('books the opening stock of a copy, refuses a used number and deletes the unused', async () => {
    const { db, asOwner, load, save } = editorOfShop()
    const draft = copyOfDraft(await load(GOODS.water.spuId))
    draft.single.goodsSn = GOODS.chips.goodsSn
    draft.single.goodsStoredList = [{ storehouseId: 1, number: 25 }]
    // The number belongs to the chips, so the save is refused and the reply names them. The same
    // draft is then sent again with a free number.
    expect((await save(draft)).content).toContain(GOODS.chips.name)
    draft.single.goodsSn = 'NEW-1'
    const { id, spuId } = (await save(draft)).object![0]!.goodModel
    expect(readStock(db, [id!])(id!).number).toBe(25)
    // The opening stock of 25 does not stop the deletion of the whole goods item; compare the test
    // further down, where a single SKU with opening stock may not be dropped.
    await asOwner('/admin/inner/v2/goods/spuDelete.ac', { id: spuId })
    expect(findGoods(db, id!)).toBeUndefined()
  })

  it('refuses a stale version, and takes the merged draft', async () => {
    const { db, load, save } = editorOfShop()
    const { spuId, skuIds } = GOODS.shirt
    // All three start from the same stored version. Saving `theirs` raises it, which makes `mine`
    // stale.
    const [base, mine, theirs] = await Promise.all([load(spuId), load(spuId), load(spuId)])
    theirs.good.remark = 'theirs'
    theirs.selectedSpecList[0]!.isOnSale = 0
    await save(theirs)
    mine.good.name = 'mine'
    expect((await save(mine)).statusCode).toBe(1404)
    // The merge takes the common base, the own changes and a newly loaded draft, which carries the
    // current version. The result must hold the edits of both sides.
    await save(mergeDrafts(base, mine, await load(spuId), 2)!)
    expect(findGoods(db, skuIds[0]!)).toMatchObject({
      originalName: 'mine',
      remark: 'theirs',
      isOnSale: 0,
    })
  })

  // The second entry of each row is the name of the shop helper to call, so both kinds of use go
  // through the same five refusals.
  it.each([
    ['a sale', 'sell'],
    ['a shop order', 'order'],
  ] as const)('keeps units, SKUs and goods that %s names', async (_, act) => {
    const { asOwner, load, save, ...shop } = editorOfShop()
    // The water is used in its box unit and the shirt in its main unit, which covers both the unit
    // rules and the SKU rules.
    shop[act](GOODS.water.id, GOODS.water.box.unitId, 24)
    shop[act](GOODS.shirt.id, GOODS.shirt.unitId, 1)
    const water = await load(GOODS.water.spuId)
    const shirt = await load(GOODS.shirt.spuId)
    const [sold, ...others] = shirt.selectedSpecList
    // Finds a SKU with another first spec value. Giving its values to the sold SKU would turn that
    // SKU into a different article under the same id.
    const { specValues } = others.find(
      (sku) => sku.specValues[0]!.vid !== sold!.specValues[0]!.vid,
    )!
    const recoloured = [{ ...sold!, specValues }, ...others]
    // In order: dropping the box, changing its rate to 12, dropping the sold SKU, recolouring it,
    // and deleting the whole water item.
    const replies = [
      await save({ ...water, unitList: removeUnit(water.unitList, 1) }),
      await save({
        ...water,
        unitList: withTrueRates(setStepRate(water.unitList, 1, 12, GOODS.water.box.rate)),
      }),
      await save({ ...shirt, selectedSpecList: others }),
      await save({ ...shirt, selectedSpecList: recoloured }),
      await asOwner('/admin/inner/v2/goods/spuDelete.ac', { id: GOODS.water.spuId }),
    ]
    for (const reply of replies) expect(reply.content).toContain('业务数据')
  })

  it('keeps the units of goods in an open count, once that was saved', async () => {
    const { asOwner, load, save } = editorOfShop()
    const { box } = GOODS.water
    const goodsSn = 'NEW-1'
    // A copy has no documents of its own, so the count is the only thing that can hold its units.
    const copy = copyOfDraft(await load(GOODS.water.spuId))
    copy.single.goodsSn = goodsSn
    const { spuId } = (await save(copy)).object![0]!.goodModel
    const storeOrder = JSON.stringify({ storehouseId: 1 })
    const path = (action: string) => `/admin/inner/storehouse/${action}.ac`
    const { object: count } = await asOwner<Envelope<{ currentAffiliation: { id: number } }>>(
      path('storeOrderSaveInit'),
      { storeOrder },
    )
    const { currentAffiliation } = count!
    const sent = {
      storeOrder: JSON.stringify(count),
      affiliationId: currentAffiliation.id,
      goods: JSON.stringify([{ goodsSn, unitId: box.unitId, unitNumber: 1 }]),
      storeOrderAffiliation: JSON.stringify(currentAffiliation),
    }
    await asOwner(path('storeOrderDetailSave'), sent)

    const unfinished = '/admin/inner/goods/unit/mianDeputy/checkUnfinishedBusinessForMainUnit.ac'
    // Asks twice, through the check made beforehand and through the save itself, because the two
    // must agree.
    const mayChange = async (rate: number) => {
      const water = await load(spuId!)
      const unitList = withTrueRates(setStepRate(water.unitList, 1, rate, box.rate))
      const replies = [
        await asOwner<Envelope>(unfinished, { goodsSn }),
        await save({ ...water, unitList }),
      ]
      return replies.map((reply) => reply.statusCode)
    }
    // The count has a line by now but has not been saved itself, so the rate may still change.
    expect(await mayChange(12)).toEqual([1, 1])
    await asOwner(path('storeOrderTmpSaveDraft'), sent)
    // Once the draft of the count is saved, both refuse. The rate is 12 after the first call, so
    // 24 is a real change again.
    expect(await mayChange(24)).toEqual([0, 0])
  })

  it('takes another main unit for a correction, which old documents follow', async () => {
    const { db, load, save, sell } = editorOfShop()
    const { id, spuId, unitId, unit } = GOODS.tissue
    const bottle = { id: GOODS.water.unitId, name: GOODS.water.unit }
    sell(id, unitId, 1)
    const packs = await load(spuId)
    // The sale was booked in packs, and now the bottle takes their place as the main unit.
    await save({ ...packs, unitList: chooseUnit(packs.unitList, MAIN_UNIT, bottle) })
    const bottles = await load(spuId)
    const pack = { key: 1, unitId, unitName: unit, switchKey: MAIN_UNIT }
    // The first rate is a slip.
    for (const rate of [12, 10]) {
      const unitList = [...bottles.unitList, { ...pack, rate, switchRate: rate }]
      // The goods are loaded again for each round, since the save before it has made the older
      // draft stale.
      expect(await save({ ...(await load(spuId)), unitList })).toMatchObject({ statusCode: 1 })
    }
    const sql = 'SELECT DISTINCT unitId, rate FROM documentLines WHERE goodsId = ?'
    // The old line has followed to the bottle at rate 1, and neither of the two pack rates has
    // altered it.
    expect(db.all(sql, id)).toEqual([{ unitId: bottle.id, rate: 1 }])
  })

  it('keeps a SKU whose only use is its opening stock', async () => {
    const { asOwner, load, save } = editorOfShop()
    const copy = copyOfDraft(await load(GOODS.shirt.spuId))
    // Each SKU of the copy needs a number of its own, because a used one is refused.
    copy.selectedSpecList.forEach((sku, position) => (sku.goodsSn = `NEW-${position}`))
    copy.selectedSpecList[0]!.goodsStoredList = [{ storehouseId: 1, number: 3000 }]
    const spuId = (await save(copy)).object![0]!.goodModel.spuId!
    const stored = await load(spuId)
    const [stocked, ...others] = stored.selectedSpecList
    const { pid, vid } = stocked!.specValues[0]!
    // The two checks made beforehand and the save without the stocked SKU must all give its stock
    // as the reason.
    const replies = [
      await asOwner('/admin/inner/goods/property/propertyBatchCheck.ac', { spuId, ids: [pid] }),
      await asOwner('/admin/inner/goods/property-value/propertyValueCheckIds.ac', {
        spuId,
        idList: [vid],
      }),
      await save({ ...stored, selectedSpecList: others }),
    ]
    for (const reply of replies) expect(reply.content).toContain('还有库存')
    // The other way round, the SKUs without stock may go while the stocked one stays.
    expect((await save({ ...stored, selectedSpecList: [stocked!] })).statusCode).toBe(1)
  })

  it.each(['water', 'shirt'] as const)(
    'leaves prices of %s that the reply did not tell as they were',
    async (name) => {
      const { db, detail, load, save } = editorOfShop()
      const { id, spuId } = GOODS[name]
      // Gives the lowest price a known value that the save could only change by mistake.
      db.run('UPDATE goodsUnits SET lowestTradePrice = 1')
      const before = await detail(spuId)
      const draft = await load(spuId)
      const { single, selectedSpecList } = draft
      for (const { units } of [single, ...selectedSpecList])
        for (const unit of Object.values(units)) {
          // Imitates a reply that held these prices back. A price missing from the draft has to
          // mean unchanged, not zero or cleared.
          delete unit.factoryPrice
          delete unit.lowestTradePrice
        }
      // From now on she prices each SKU by itself.
      draft.isOpenSingle = true
      // Each SKU gets its blanks filled from the common prices, which lack the same two fields, so
      // these stay missing in what is sent.
      for (const sku of selectedSpecList) sku.units = fillBlankPrices(sku.units, single.units)
      await save(draft)
      expect(findGoods(db, id)).toMatchObject({ lowestTradePrice: 1 })
      expect(findGoods(db, id)!.factoryPrice).toBeGreaterThan(0)
      expect((await detail(spuId)).spuQueryVO.unitList).toEqual(before.spuQueryVO.unitList)
    },
  )

  it('moves a related goods item in with its id', async () => {
    const { db, load, save } = editorOfShop()
    const draft = copyOfDraft(await load(GOODS.shirt.spuId))
    const chips = await load(GOODS.chips.spuId)
    const relate = () => relateToSku(draft, draft.selectedSpecList[0]!, chips)
    // `relateToSku` returns a text with the reason when it cannot take the goods in. Here the
    // units do not match, and the next line adopts those of the chips.
    expect(relate()).toContain('单位')
    draft.unitList = chips.unitList
    // The filter drops a refusal text and leaves an SKU, which also satisfies the type.
    draft.selectedSpecList = [relate()].filter((sku) => typeof sku !== 'string')
    await save(draft)
    // The chips keep their SKU id under the name of their new goods item, and their former goods
    // item is gone.
    expect(findGoods(db, GOODS.chips.id)!.name).toBe(`${GOODS.shirt.name} 红色/S`)
    expect(db.get('SELECT 1 FROM spus WHERE id = ?', GOODS.chips.spuId)).toBeUndefined()
  })

  it('keeps purchase prices and saving from who lacks the rights', async () => {
    const { asSalesperson, load, save } = editorOfShop()
    const sku = await asSalesperson<SkuDetail>('/admin/inner/goods/getGoodsSkuJsonById.ac', {
      id: GOODS.water.id,
    })
    // The units are still listed, so the missing purchase price below does not come from an empty
    // reply.
    expect(sku.goodsUnitList).toHaveLength(2)
    expect(JSON.stringify(sku)).not.toContain('factoryPrice')
    // The owner loads the draft and the salesperson only sends it, so the refusal concerns the
    // right to save.
    expect((await save(await load(GOODS.water.spuId), asSalesperson)).content).toContain('权限不足')
  })
})
