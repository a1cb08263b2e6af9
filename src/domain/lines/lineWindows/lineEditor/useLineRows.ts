import { ref } from 'vue'
import { useScreen } from '@/foundation/platform'
import { askerOf, getUnitsOf, type LineHost } from '../../goodsDetails'
import { isPicked } from '../../rules/lines'
import type { LineStore } from '../../store/lineStore'
import type { GoodsEntry, GoodsUnitRow, LineKey, OrderLine } from '../../rules/types'

/** "箱（24瓶）" */
export function unitTitle({ unitName, main, rate, mainUnitName }: OrderLine): string {
  return main ? unitName || '数量' : `${unitName}（${rate}${mainUnitName}）`
}

/** What the windows with line editors share: one line at a time shows its figures. */
export function useLineRows({ store, context }: LineHost, entries: readonly GoodsEntry[]) {
  // She has left the window to correct a price, and goes on here.
  useScreen().onStale('goods', async () => {
    store.renewGoods(await getUnitsOf(entries, askerOf({ store, context })))
  })

  // A remark was about goods that have since left the document.
  for (const line of entries.flatMap((entry) => entry.unitList)) {
    if (line.remark && !isPicked(line)) store.setRemark(line, '')
  }

  const openKey = ref<number>()
  const isEdit = (line: LineKey) => openKey.value === line.timeStamp
  const toggle = (line: LineKey) => (openKey.value = isEdit(line) ? undefined : line.timeStamp)
  return { isEdit, toggle }
}

/** Puts freshly loaded rows into the store, and gives their SKUs as the document has them. */
export function offerGoods(store: LineStore, rows: readonly GoodsUnitRow[]): GoodsEntry[] {
  store.renewGoods(rows)
  const goodsSns = new Set(rows.map((row) => row.goodsSn))
  return [...goodsSns].flatMap((goodsSn) => store.entryOf(goodsSn) ?? [])
}

export type LineRows = ReturnType<typeof useLineRows>
