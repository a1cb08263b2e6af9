import { isRequestFailure } from '@/foundation/core/http'
import { reportFailure, showAlert, showChoice, toastShow, withSpinner } from '@/foundation/platform'
import { dropScans, isSound, type ScanPlace } from '../offline/scanBuffer'
import { NO_OR_YES } from '../offline/useOfflineMode'
import { isCounted, rejoined } from '../rules/counted'
import type { EditedCount } from './editedCount'
import type { Opening } from './opening'
import { BELOW_SERIAL_NOS } from './openShare'
import type { Counting } from './useCounting'

const [NO, YES] = [1, 2]

/** Answers whether they are in her sub-order now, sent or not. */
async function restore(
  { keptScans, storehouses }: Opening,
  place: ScanPlace,
  count: EditedCount,
  counting: Counting,
): Promise<boolean> {
  const own = count.subOrders.value.find(({ id }) => id === place.subOrderId)
  const share = await counting.open(own?.id)
  if (!share) return false
  await withSpinner(Promise.all([share.loadAll(), count.serialNos.reload()]))
  const chosen = storehouses.find(({ id }) => id === place.storehouseId)
  if (chosen) count.storehouseId.value = chosen.id
  const all = keptScans.map(({ goods, held }) => {
    // What another sub-order held says nothing about this one.
    const heldHere = held && (share.subOrderId === place.subOrderId ? held : [[]])
    return rejoined({ goods, held: heldHere }, share.tally.goodsOf(goods.goodsSn))
  })
  const counted = all.filter(({ goods }) => isCounted(goods))
  const possible = counted.filter(({ goods }) => !share.isBelowSerialNos(goods))
  await share.keep(possible, place.orderNo)
  try {
    await withSpinner(share.tally.restore(possible).then(share.tally.flush))
    await counting.refresh()
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    toastShow('扫码数据保存失败，请在子单中保存')
  }
  if (possible.length < counted.length) await showAlert(BELOW_SERIAL_NOS)
  return true
}

/**
 * Offers what the device has kept of an earlier visit, and answers whether counting may begin. The
 * records hold whole quantities: counting on without them would overwrite them, or they would undo
 * it later. So they are taken back or clearly declined, or else they stay and the user leaves.
 */
export async function offerKeptScans(
  opening: Opening,
  count: EditedCount,
  counting: Counting,
  isAlive: () => boolean,
): Promise<boolean> {
  const [first] = opening.keptScans
  if (!first) return true
  while (isAlive()) {
    const choice = await showChoice('您有未保存的扫码数据，是否添加到子单?', NO_OR_YES.buttons)
    if (choice !== YES && choice !== NO) break
    const isDamaged = choice === YES && !opening.keptScans.every(isSound)
    if (isDamaged) toastShow('未保存的扫码数据格式异常，请重新扫码')
    const settling =
      isDamaged || choice === NO
        ? dropScans(first.orderNo).then(() => true)
        : restore(opening, first, count, counting)
    if ((await settling.catch(reportFailure)) === true) return true
  }
  return false
}
