/*
 * Runs the purchase editor against a connected test shop, to prove that a price agreed with the
 * supplier survives reopening and copying. A purchase is saved and read back, then opened again as
 * a draft, a copy, a return or a fresh order. The box line must then show what he charged, and the
 * bottle line its own figures, which differ between purchases and returns.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { agreedFigures } from '@/domain/lines/rules/entry'
import { PLAIN_POLICY } from '@/domain/lines/rules/policy'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { registerRooms } from '@/foundation/platform/rooms'
import { GOODS } from '../../../../backend/books/catalogue/seed/fixedGoods'
import { STOREHOUSES } from '../../../../backend/books/seed/fixed'
import { connectShop } from '../../../../backend/connectShop'
import { SUPPLIERS } from '../../../../backend/suppliers/seed'
import { getPurchase } from '../api'
import { PURCHASE, PURCHASE_RETURN } from '../kinds'
import { savePurchase, toSavedPurchase } from '../saveApi'
import type { PurchaseOpening } from './types'
import { editorKindOf } from './editorKind'
import { openPurchase } from './opening'

const { water } = GOODS
const { box } = water
/** He gives 95%. */
const supplierId = SUPPLIERS.discounting.id
/** Boxes of water, for which his paper asks 24.00, though they are at 26.40 in the books. */
const CHARGED = agreedFigures(24, [{ price: 26.4, discount: 95 }], PLAIN_POLICY)
/**
 * Price, discount and true price, in the order in which figuresOf gives them: 1.1 at 95% is 1.045,
 * kept as 1.05.
 */
const HIS_BOTTLE = [1.1, 95, 1.05]

beforeEach(() => {
  connectShop()
  ServerConfig.businessConfigValue = { defaultSupplierLastPrice: 1 }
})

registerRooms([{ documentKinds: [PURCHASE, PURCHASE_RETURN] }])

/**
 * Saves two boxes at the charged figures and reads the document back by its number, so that the
 * cases start from what was stored and not from what was sent.
 */
async function bought(saveType: 'insert' | 'confirm', kind = PURCHASE, sourceSn?: string) {
  const header = { supplierId, depotId: STOREHOUSES.main.id, businessTime: Date.now(), remark: '' }
  const order = { ...header, sourceSn, alreadyPaid: 0, otherCost: 0, wipeZero: 0 }
  const good = { goodId: water.id, unitId: box.unitId, unitQuantity: 2, remark: '', serialNos: [] }
  const orderGood = [{ ...good, ...CHARGED }]
  const ticket = { pendingKey: undefined, confirmResend: vi.fn(), reportBookedEarlier: vi.fn() }
  const reply = await savePurchase(kind, { saveType, order, orderGood }, ticket)
  return getPurchase(kind, toSavedPurchase(reply).ordersSn)
}

/**
 * A unit without a line gives three undefined values, so a missing line fails the comparison
 * instead of throwing.
 */
function figuresOf({ store }: PurchaseOpening, unitId: number) {
  const { price, discount, truePrice } = store.lineOfUnit(water.goodsSn, unitId) ?? {}
  return [price, discount, truePrice]
}

it.each([
  [
    'the draft of his paper',
    async () => {
      const { purchaseSn } = (await bought('insert')).order
      return openPurchase(editorKindOf(PURCHASE), { purchaseSn })
    },
    HIS_BOTTLE,
  ],
  [
    'a copied purchase',
    async () => {
      const { order, orderGood: goodsGroup } = await bought('confirm')
      return openPurchase(editorKindOf(PURCHASE), { copyOrder: { order, goodsGroup } })
    },
    HIS_BOTTLE,
  ],
  [
    'a copied return',
    async () => {
      const { order, orderGood: goodsGroup } = await bought('confirm')
      return openPurchase(editorKindOf(PURCHASE_RETURN), { copyOrder: { order, goodsGroup } })
    },
    [1.05, 95, 1],
  ],
  [
    'the draft of a copied return',
    async () => {
      // The return needs a completed purchase first, whose number it then carries as its source.
      const { purchaseSn: sourceSn } = (await bought('confirm')).order
      const { purchaseSn } = (await bought('insert', PURCHASE_RETURN, sourceSn)).order
      return openPurchase(editorKindOf(PURCHASE_RETURN), { purchaseSn })
    },
    [1.05, 95, 1],
  ],
  [
    'his next purchase',
    async () => {
      const { order } = await bought('confirm')
      // With an empty goods group only the header is copied, so the water comes in through goodsId
      // and must find its price anew.
      const next = { copyOrder: { order, goodsGroup: [] }, goodsId: water.id }
      return openPurchase(editorKindOf(PURCHASE), next)
    },
    HIS_BOTTLE,
  ],
])('%s has the price that he charged, and the other unit its own', async (_road, open, bottle) => {
  const opened = await open()
  // 24 / 0.95 is 25.26 when rounded, and 25.26 at 95% is 23.997, which comes back to 24.
  expect(figuresOf(opened, box.unitId)).toEqual([25.26, 95, 24])
  expect(figuresOf(opened, water.unitId)).toEqual(bottle)
})
