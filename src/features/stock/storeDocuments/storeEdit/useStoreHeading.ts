import { reactive } from 'vue'
import { pickSaler } from '@/domain/company/pickers/salers'
import { openDeliveryWindow } from '@/domain/documents/delivery/deliveries'
import { pickBusinessDate } from '@/domain/documents/editor/businessDate'
import type { EditedHeader } from '@/domain/documents/editor/types'
import { defineWindow } from '@/foundation/platform'
import { editorDelivery } from '../deliveryPolicy'
import { type Door, OUT } from '../doors'
import type { StoreOrder } from '../types'
import { useDistributorHint } from './distributorHint'
import type { StoreOpening } from './opening'

const openOtherCost = defineWindow(() => import('@/domain/documents/parts/OtherCostWindow.vue'))

/** An order's cost that is not known is not confirmed as none. */
function otherCostOf(
  order: StoreOrder,
): Partial<Pick<EditedHeader, 'otherCost' | 'otherAccountItem'>> {
  const { otherCost, otherAccountItemId: id, otherAccountItemName: name = '' } = order
  return { otherCost, otherAccountItem: id ? { id, name } : undefined }
}

/** What the keeper says besides the quantities. */
export function useStoreHeading(door: Door, { order, delivery, distributor }: StoreOpening) {
  const header = reactive({
    delivery,
    distributor,
    ...otherCostOf(order),
    businessTime: Date.now(),
    remark: '',
  })
  const hint = useDistributorHint(door)
  let isCostHers = false
  let isDayHers = false

  return {
    header,
    isDistributorNew: hint.isPending,
    async chooseBusinessDate() {
      const chosen = await pickBusinessDate(header.businessTime)
      if (!chosen) return
      header.businessTime = chosen
      isDayHers = true
    },
    /** Unless she has chosen a day, goods pass at the moment of the save. */
    followClock() {
      if (!isDayHers) header.businessTime = Date.now()
    },
    async chooseDistributor() {
      hint.clear()
      const chosen = await pickSaler({ title: '选择配货员', selectedId: header.distributor?.val })
      if (chosen) header.distributor = chosen
    },
    async editDelivery() {
      const clientId = door === OUT && order.clientName ? order.oppositeId : undefined
      const policy = editorDelivery(door)
      const edited = await openDeliveryWindow({ delivery: header.delivery, policy, clientId })
      if (edited) header.delivery = edited
    },
    async editOtherCost() {
      const { otherCost = 0, otherAccountItem } = header
      const edited = await openOtherCost({
        otherCost,
        otherAccountItem,
        hint: '其他费用记在本次出库单上',
      })
      if (edited) isCostHers = true
      Object.assign(header, edited)
    },
    /** A colleague's store-out may have taken the cost that was proposed here. */
    takeProposedCost(fresh: StoreOrder) {
      if (!isCostHers) Object.assign(header, otherCostOf(fresh))
    },
  }
}

export type StoreHeading = ReturnType<typeof useStoreHeading>
