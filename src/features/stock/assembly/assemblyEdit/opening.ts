import { getStorehouses } from '@/domain/company/api'
import { setting } from '@/domain/company/settings'
import { ORDER_STATE } from '@/domain/documents/types'
import { companyPolicy } from '@/domain/lines/companyPolicy'
import { askerOf, getUnitsOf } from '@/domain/lines/goodsDetails'
import { withGoodIds } from '@/domain/lines/search/api'
import { LineStore } from '@/domain/lines/store/lineStore'
import { toUnitRow } from '@/domain/lines/wire'
import { add } from '@/foundation/core/numbers/exact'
import { ASSEMBLY_TYPE, type AssemblyLine, type AssemblyOrder, SIDE } from '../types'

/** A side's lines, and the unit costs that came with them, by goods number. */
async function openSide(lines: AssemblyLine[], storehouseId?: number) {
  const store = new LineStore({ ...companyPolicy(), linesPerUnit: 'one' })
  const goods = lines.map(({ goodsId, goodsSn }) => ({ goodId: goodsId, goodsSn }))
  const asker = askerOf({ store, context: { partyId: 0, storehouseId } })
  store.addGoods(await getUnitsOf(await withGoodIds(goods, asker), asker))
  // Goods that are not found any more stay: nothing must be assembled without them unnoticed.
  const missing = lines.filter(({ goodsSn }) => !store.entryOf(goodsSn))
  store.addGoods(missing.map(({ quantity, type, ...facts }) => toUnitRow(facts)))
  for (const { goodsSn, quantity } of lines) {
    const line = store.lineOfUnit(goodsSn)
    if (line) store.loadOver({ ...line, quantity: add(line.quantity, quantity) })
  }
  // Goods that are made here were saved at 0 where none had been made yet.
  const costed = lines.filter(
    ({ goodsSn, unitCost }) => unitCost || store.lineOfUnit(goodsSn)?.factoryPrice,
  )
  return { store, costs: new Map(costed.map(({ goodsSn, unitCost }) => [goodsSn, unitCost])) }
}

export type OpenedSide = Awaited<ReturnType<typeof openSide>>

/** A new order, a draft, or a copy. Only the copy of a revoked order keeps its date and remark. */
export async function openAssembly(source?: AssemblyOrder, isCopy = false) {
  const { order, goodsGroup = [] } = source ?? {}
  const allDept = await getStorehouses()
  const isDraft = !!order && !isCopy
  const keptDepot = allDept.find(({ id }) => id === order?.depotId)
  // A draft whose warehouse is gone moves to no other unasked.
  const depotId = keptDepot?.id ?? (isDraft ? undefined : allDept[0]?.id)
  const side = (type: number) =>
    openSide(
      goodsGroup.filter((line) => line.type === type),
      depotId,
    )
  const [kit, component] = await Promise.all([side(SIDE.kit), side(SIDE.component)])

  const kept = !isCopy || order?.status === ORDER_STATE.revoked ? order : undefined
  const isDatedAnew = !isCopy && setting('autoRefreshDateSwitch')
  return {
    kit,
    component,
    lists: { allDept },
    draft: isCopy ? undefined : order,
    header: {
      depotId,
      ordersType: order?.ordersType ?? ASSEMBLY_TYPE.assemble,
      businessTime: kept && !isDatedAnew ? kept.businessTime : Date.now(),
      followsClock: !kept,
      remark: kept?.remark ?? '',
    },
  }
}

export type AssemblyOpening = Awaited<ReturnType<typeof openAssembly>>
