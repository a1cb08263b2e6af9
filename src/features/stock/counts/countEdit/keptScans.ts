import { isRequestFailure } from '@/foundation/core/http'
import { showAlert, showChoice, toastShow, withSpinner } from '@/foundation/platform'
import { dropScans, isSound } from '../offline/scanBuffer'
import { NO_OR_YES } from '../offline/useOfflineMode'
import type { EditedCount } from './editedCount'
import type { Opening } from './opening'
import { BELOW_SERIAL_NOS } from './openShare'
import type { Counting } from './useCounting'

const [NO, YES] = [1, 2]

/** Offers what the device has kept of an earlier visit. Only a clear "no" throws it away. */
export async function offerKeptScans(
  { keptScans, storehouses }: Opening,
  count: EditedCount,
  counting: Counting,
): Promise<void> {
  const [first] = keptScans
  if (!first) return
  const choice = await showChoice('您有未保存的扫码数据，是否添加到子单?', NO_OR_YES.buttons)
  const isDamaged = choice === YES && !keptScans.every(isSound)
  if (isDamaged) toastShow('未保存的扫码数据格式异常，请重新扫码')
  if (isDamaged || choice === NO) return dropScans(first.orderNo)
  if (choice !== YES) return

  const own = count.subOrders.value.find(({ id }) => id === first.subOrderId)
  const share = await counting.open(own?.id)
  if (!share) return
  await withSpinner(Promise.all([share.loadAll(), count.serialNos.reload()]))
  if (storehouses.some(({ id }) => id === first.storehouseId)) {
    count.storehouseId.value = first.storehouseId
  }
  const all = keptScans.map((scan) => scan.goods)
  const possible = all.filter((goods) => !share.isBelowSerialNos(goods))
  await share.keep(possible, first.orderNo)
  try {
    await withSpinner(share.tally.restore(possible).then(share.tally.flush))
    await counting.refresh()
  } catch (error) {
    if (!isRequestFailure(error)) throw error
    toastShow('扫码数据保存失败，请在子单中保存')
  }
  if (possible.length < all.length) await showAlert(BELOW_SERIAL_NOS)
}
