import { add, multiply } from '../../books/amounts'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument } from '../../books/documents'
import { CLIENTS, DAY, MILK_BATCHES, STOREHOUSES } from '../../books/seed/fixed'
import { DIRECTION, STATE } from '../../books/types'
import type { SeedOptions } from '../../frame/area'
import type { Database } from '../../frame/database'
import { writeSetting } from '../../frame/settings'
import { ACCOUNTS } from '../../session/accounts'

/** The remark of a draft with 6 of the old milk and 12 of the fresh. As a draft it takes no stock. */
export const TWO_BATCHES = '旧批次先发'

export function seedPicking(db: Database, { shop }: SeedOptions): void {
  if (shop !== 'web' && shop !== 'experience') return
  writeSetting(db, 'pickingWhiteList', 1)

  const { id: goodsId, unitId, price } = GOODS.milk
  const lineOf = ({ id: batchId }: { id: number }, unitQuantity: number) => ({
    ...{ goodsId, unitId, batchId, unitQuantity, direction: DIRECTION.out },
    ...{ price, truePrice: price, trueAmount: multiply(price, unitQuantity, 2) },
  })
  const lines = [lineOf(MILK_BATCHES.old, 6), lineOf(MILK_BATCHES.fresh, 12)]
  const total = add(...lines.map((line) => line.trueAmount))
  const actor = { id: ACCOUNTS.owner.id, time: Date.now() - 2 * DAY }
  bookDocument(
    db,
    {
      ...{ kind: 'sale', state: STATE.draft, remark: TWO_BATCHES, lines },
      ...{ clientId: CLIENTS.vip.id, salerId: actor.id, storehouseId: STOREHOUSES.main.id },
      ...{ totalAmount: total, trueTotalAmount: total, needAmount: total },
    },
    actor,
  )
}
