/*
 * Gathers what can be done to the goods of one open sub-order: counting a code, removing,
 * creating, and choosing a batch or serial numbers. Quantities and batches go through the share's
 * tally, while chosen serial numbers wait in `unsentSerialNos` until the cloud has taken them. The
 * `document` built here lets the shared picker and quantity entry work on the same tally. Removing
 * the last goods is handed to `counting`, as it deletes the sub-order itself.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import type { SoughtGoods } from '@/domain/lines/goodsPicker/pickTarget'
import { defineWindow, toastShow, withSpinner } from '@/foundation/platform'
import { pickGoodsBatch } from '../../lines/goodsBatch'
import { addQuantity } from '../../lines/quantityEntry'
import { stockPickerOf } from '../../lines/stockPicker'
import { blankGoodsForm } from '../quickAdd/goodsForm'
import { countedText, totalsOf } from '../rules/counted'
import type { CountedGoods } from '../types'
import { countDocument } from './countDocument'
import type { EditedCount } from './editedCount'
import type { Share } from './openShare'
import { createScanning } from './scanning'
import type { Counting } from './useCounting'

const openQuickAdd = defineWindow(() => import('../quickAdd/QuickAdd.vue'))

/** What the user does with the goods of her sub-order, from whichever window. */
export function shareWork(count: EditedCount, counting: Counting, share: Share) {
  const { tally } = share
  // One form serves all calls of `createGoods`, so a name or barcode stays in it unless the next
  // search brings its own.
  const goodsForm = blankGoodsForm()
  const countCode = createScanning(share)
  const storehouse = () => ({
    storehouseId: count.storehouseId.value,
    storehouseName: count.storehouseName.value,
  })

  /** Where the goods' row may be out of sight. */
  async function takeCode(code: string, readAt?: number) {
    const goods = await countCode(code, readAt)
    if (!goods) return undefined
    toastShow(`${goods.name} 已盘 ${countedText(goods)}`, { duration: 'short', position: 'top' })
    return goods
  }

  /** A sub-order ends with its last goods. */
  async function remove(goodsSns: readonly string[], onRemoved?: (goodsSn: string) => void) {
    // With 3 goods counted, removing 3 deletes the sub-order after a confirmation, and removing 2
    // goes through the loop below. If she declines, nothing is removed, and `onRemoved` is not
    // called either way.
    if (goodsSns.length >= tally.totals.value.goodsCount) {
      await counting.deleteOpen('删除最后一个单品后子盘点单将会被删除，您确认要删除吗?')
      return
    }
    // One after the other: if a removal fails, the goods before it are gone and those after it are
    // untouched.
    for (const goodsSn of goodsSns) {
      await withSpinner(tally.remove(goodsSn))
      onRemoved?.(goodsSn)
      share.serialLists.forget(goodsSn)
      share.unsentSerialNos.delete(goodsSn)
      if (count.serialNosOf(goodsSn).length > 0) await count.serialNos.reload()
    }
  }

  async function createGoods({ goodName, barcode }: SoughtGoods = {}) {
    const { good } = goodsForm
    if (goodName) good.name = goodName
    if (barcode) good.barCode = barcode
    const made = await openQuickAdd({ form: goodsForm, storehouseId: count.storehouseId.value })
    if (!made) return undefined
    const { goods, quantity } = made
    // The tally must know the goods before a quantity can be added to them. That quantity counts
    // in the first unit of the list.
    tally.learn([goods])
    if (quantity > 0) addQuantity(document, goods.goodsSn, goods.unitList[0]?.unitId ?? 0, quantity)
    return goods.goodsSn
  }

  const document = countDocument(share, {
    // True as soon as another sub-order is open or this one is closed.
    isGone: () => counting.share.value !== share,
    takeCode,
    removeGoods: (goodsSn) => remove([goodsSn]),
    createGoods: getUserAccResource('goodsManEdit') ? createGoods : undefined,
  })

  async function chooseBatch(goods: CountedGoods) {
    const place = { ...storehouse(), zeroNumber: true }
    const batch = await pickGoodsBatch(goods, goods.batch, place)
    if (batch) await withSpinner(tally.setBatch(goods.goodsSn, batch))
  }

  async function chooseSerialNos(goods: CountedGoods) {
    const { goodsSn, name } = goods
    // They are saved as a whole list, to which her other device may have added.
    await withSpinner(count.serialNos.reload())
    const chosen = await share.serialLists.choose({
      goodsSn,
      name,
      ...storehouse(),
      mode: 'deleteAndSelect',
      quantityName: '盘点数量',
      quantity: totalsOf(goods).number,
      chosen: share.serialNosOf(goodsSn),
    })
    // An empty list is stored too, since it takes back all earlier choices. Without a new choice,
    // one that failed to send before is still there and is tried again below.
    if (chosen) share.unsentSerialNos.set(goodsSn, chosen)
    if (!share.unsentSerialNos.has(goodsSn)) return
    // Marks the sub-order as unsaved even if no quantity has changed, so that leaving asks about
    // it.
    tally.isChanged.value = true
    // The lines go first, then their serial numbers. If sending these fails, they stay in
    // `unsentSerialNos` for the next save, and the cloud's list is read again either way.
    await withSpinner(tally.flush())
    await withSpinner(share.sendSerialNos([goodsSn]).finally(count.serialNos.reload))
  }

  const openPicker = stockPickerOf(document)
  return { share, document, countCode, takeCode, remove, openPicker, chooseBatch, chooseSerialNos }
}

export type ShareWork = ReturnType<typeof shareWork>
