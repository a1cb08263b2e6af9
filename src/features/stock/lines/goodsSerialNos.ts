import type { LineSerialNo } from '@/domain/lines/rules/types'
import { getSerialNosInStock } from '@/domain/lines/serialNoApi'
import { defineWindow, withSpinner } from '@/foundation/platform'
import type { GoodsSerialChoice, SerialList } from './serialNos/goodsSerialCtrl'

const openWindow = defineWindow(() => import('./serialNos/GoodsSerialWindow.vue'))

type Choice = Omit<GoodsSerialChoice, 'list'>

/** Only shows the serial numbers that a document holds for one SKU. */
export const viewGoodsSerialNos = (
  shown: Pick<Choice, 'name' | 'storehouseName' | 'chosen' | 'quantity'>,
) => openWindow({ ...shown, mode: 'none', quantityName: '', list: { here: [], elsewhere: [] } })

/** Takes the numbers that goods bring along. Answers nothing when the user changed nothing. */
export async function enterGoodsSerialNos(choice: Omit<Choice, 'mode'>) {
  return (await openWindow({ ...choice, mode: 'enter', list: { here: [], elsewhere: [] } }))?.chosen
}

/** For one editor: each SKU's serial numbers are read once for a warehouse. */
export function createGoodsSerialNos() {
  const lists = new Map<string, SerialList & { storehouseId: number }>()

  async function listOf(goodsSn: string, storehouseId: number) {
    const known = lists.get(goodsSn)
    if (known?.storehouseId === storehouseId) return known
    const rows = await withSpinner(getSerialNosInStock(goodsSn, storehouseId))
    const here = rows.filter((row) => row.storehouseId === storehouseId)
    const elsewhere = rows.filter((row) => row.storehouseId !== storehouseId)
    lists.set(goodsSn, { storehouseId, here, elsewhere })
    return { here, elsewhere }
  }

  /** Answers what is chosen now, or nothing when the user changed nothing. */
  async function choose({
    goodsSn,
    storehouseId,
    ...choice
  }: Choice & { goodsSn: string; storehouseId: number }): Promise<LineSerialNo[] | undefined> {
    const list = await listOf(goodsSn, storehouseId)
    const answer = await openWindow({ ...choice, list })
    if (answer) lists.set(goodsSn, { ...list, storehouseId, here: answer.listed })
    return answer?.chosen
  }

  /** Of one SKU, or of all. */
  const forget = (goodsSn?: string) => (goodsSn ? void lists.delete(goodsSn) : lists.clear())

  return { choose, forget }
}
