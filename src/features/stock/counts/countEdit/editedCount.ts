import { computed, ref, shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { withFormerSave, withOwnChanges } from '@/foundation/core/collections/records'
import { unlessFailed } from '@/foundation/core/http'
import { useLoad } from '@/foundation/platform'
import { getCount, getCountSerialNos, saveDraft as sendDraft } from '../api'
import { getCountedLines, getNotCountedNumber, getRowCount } from '../linesApi'
import { COUNT_STATUS, type CountHeader, type SubOrder } from '../types'
import type { Opening } from './opening'

/** The count as a whole. What colleagues have saved is as new as the last `refresh`. */
export function useEditedCount(opening: Opening) {
  const { orderNo } = opening.header
  /** As the cloud holds it. The user's warehouse and remark go there with a draft or the commit. */
  const held = shallowRef(opening.header)
  /** What a draft has sent since. If its answer was lost, the cloud may hold that. */
  let sent = opening.header
  const storehouseId = ref(opening.header.storehouseId)
  const remark = ref(opening.header.remark)
  const isNew = ref(opening.isNew || opening.header.status === COUNT_STATUS.neverSaved)
  const subOrders = shallowRef(opening.subOrders)

  const header = (): CountHeader => ({
    ...held.value,
    storehouseId: storehouseId.value,
    remark: remark.value,
  })
  const hasChanged = (member: 'storehouseId' | 'remark') =>
    [held.value, sent].some((known) => known[member] !== header()[member])
  const storehouse = computed(() => opening.storehouses.find(({ id }) => id === storehouseId.value))
  const isOwn = ({ handlerId }: SubOrder) => handlerId === AppContext.mainUserConfig?.userId

  const readLines = (nextRowIndex: number, searchKey = '', subOrderId?: number) =>
    getCountedLines(
      { header: header(), subOrderId },
      { nextRowIndex, searchKey, stockOf: held.value.storehouseId },
    )

  const rowCount = useLoad(() => getRowCount(header()))
  let lastNotCounted: number | undefined
  const notCounted = useLoad(async () => {
    lastNotCounted = (await unlessFailed(getNotCountedNumber(header()))) ?? lastNotCounted
    return lastNotCounted
  })
  const serialNos = useLoad(() => getCountSerialNos(orderNo))

  /**
   * Warehouse and remark become what a colleague has saved, unless this user has changed them. The rest
   * stays, or a commit that is sent again would pass for another.
   */
  function take(stored: CountHeader) {
    const known = withFormerSave(stored, held.value, sent)
    const whole = withOwnChanges(stored, known, header())
    const { storehouseId: place, storehouseName, remark: note } = stored
    sent = held.value = { ...held.value, storehouseId: place, storehouseName, remark: note }
    storehouseId.value = whole.storehouseId
    remark.value = whole.remark
  }

  /** Sends the header whole, with what a colleague has saved of it. */
  async function saveDraft(subOrderId: number) {
    if (!isNew.value) take((await getCount(orderNo, held.value)).header)
    sent = header()
    sent = held.value = await sendDraft(sent, subOrderId)
    remark.value = held.value.remark
    isNew.value = false
  }

  async function refresh() {
    const stored = await getCount(orderNo, held.value)
    take(stored.header)
    subOrders.value = stored.subOrders
    await Promise.all([rowCount.reload(), notCounted.reload(), serialNos.reload()])
  }

  return {
    orderNo,
    held,
    storehouseId,
    /** By this user, who has not saved it yet or cannot be sure of it. */
    hasChanged,
    storehouseName: computed(() => storehouse.value?.name ?? held.value.storehouseName ?? ''),
    /** A count of a warehouse that is not the user's is only shown. */
    isViewOnly: !storehouse.value,
    remark,
    isNew,
    subOrders,
    rowCount,
    notCounted,
    serialNos,
    serialNosOf: (goodsSn: string) => serialNos.data.value?.get(goodsSn) ?? [],
    header,
    isOwn,
    readLines,
    saveDraft,
    refresh,
  }
}

export type EditedCount = ReturnType<typeof useEditedCount>
