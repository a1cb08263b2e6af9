import { shallowRef, watch } from 'vue'
import { showConfirm, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { checkGoodsStore } from '@/domain/documents/editor/checks'
import type { LineMark } from '@/domain/documents/editor/lineMarks'
import type { Check, EditedDocument } from '@/domain/documents/editor/types'
import type { OrderLine } from '@/domain/lines/rules/types'
import { isRefused, unlessFailed } from '@/foundation/core/http'
import { getGoodsListStoredCountAndReturnCount } from './api'
import { isReturned, lowestOf, overReturnedGoods } from '../rules/exchange'
import type { ReturnOpening } from './opening'
import { getNotReturned } from './returnsOfSale'

/** What the client may still return. It is known only once she has tried to complete the return. */
export function useReturnable(order: EditedDocument<ReturnOpening>, clientId: () => number) {
  const { store, header } = order
  const returnable = shallowRef<ReadonlyMap<string, number>>(new Map())
  watch(clientId, () => (returnable.value = new Map()))

  function marksOf(line: OrderLine): LineMark[] {
    const most = returnable.value.get(line.goodsSn)
    if (most === undefined || !isReturned(line)) return []
    const lines = store.entryOf(line.goodsSn)?.unitList ?? []
    if (overReturnedGoods(lines, returnable.value).length === 0) return []
    return [{ text: `超退，可退${most}${line.mainUnitName}`, tone: 'warning' }]
  }

  /** One request tells both what may come back and whether the exchange goods are in stock. */
  const getCounts = () =>
    getGoodsListStoredCountAndReturnCount(
      header.depotId ?? 0,
      store.entries.map(({ goodsSn }) => goodsSn),
      clientId(),
    )

  /** The same sale may have been returned from another phone, or corrected to fewer or none. */
  const getLeftOfSale = async () =>
    header.sourceSn ? getNotReturned(header.sourceSn, store.lines) : undefined

  const checkCounts: Check = async (save) => {
    const ofClient = clientId() ? await withSpinner(getCounts()) : undefined
    if (!save.isDraft) {
      const reading = getLeftOfSale()
      const ofSale = await withSpinner(unlessFailed(reading))
      // In another shop, where she may not look, the goods may have come back already.
      const isHidden = await reading.then(() => false, isRefused)
      const isAsked = setting('overReturnTipAvailable')
      returnable.value = lowestOf([isAsked && ofClient?.returnable, ofSale])
      const isOver = overReturnedGoods(store.lines, returnable.value).length > 0
      const doubt = isOver ? '有超退商品' : isHidden && '没有查到原单的全部退货情况'
      const buttons = ['取消', '继续退货'] as const
      if (doubt && !(await showConfirm(`${doubt}，是否继续？`, { buttons }))) return false
    }
    return checkGoodsStore(order, ofClient && (async () => ofClient.stock))(save)
  }

  return { marksOf, checkCounts }
}

export type Returnable = ReturnType<typeof useReturnable>
