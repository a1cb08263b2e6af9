import { reactive } from 'vue'
import { pickSaler } from '@/domain/company/pickers/salers'
import { keepBothDeliveries, openDeliveryWindow } from '@/domain/documents/delivery/deliveries'
import type { Delivery } from '@/domain/documents/delivery/types'
import { pickBusinessDate } from '@/domain/documents/editor/businessDate'
import type { EditedHeader } from '@/domain/documents/editor/types'
import { decidedFields } from '@/domain/documents/rules/delivery'
import { isEqual } from '@/foundation/core/collections/records'
import { defineWindow } from '@/foundation/platform'
import { onNewDay } from '@/foundation/widgets'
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

/** What the cloud adds, such as a new version of the record, changes no delivery. */
const isSameDelivery = (a: Delivery, b: Delivery) => isEqual(decidedFields(a), decidedFields(b))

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
  /** The order's delivery, which hers is told apart from. */
  let ordered = delivery
  let lastRead = delivery
  let isCostHers = false
  let isDistributorHers = false
  let isDayHers = false

  /** Unless she has chosen a day, goods pass at the moment of the save. */
  function followClock(now = Date.now()) {
    if (!isDayHers) header.businessTime = now
  }
  onNewDay(followClock)

  return {
    header,
    isDistributorNew: hint.isPending,
    async chooseBusinessDate() {
      const chosen = await pickBusinessDate(header.businessTime)
      if (!chosen) return
      header.businessTime = chosen
      isDayHers = true
    },
    followClock,
    async chooseDistributor() {
      hint.clear()
      const chosen = await pickSaler({ title: '选择配货员', selectedId: header.distributor?.val })
      if (!chosen) return
      header.distributor = chosen
      isDistributorHers = true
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
    /**
     * A colleague's store-out may have taken the cost that was proposed here, and the office may have
     * changed the order. Names what the keeper has to look at again.
     */
    takeOrder(fresh: StoreOpening): string[] {
      const isReaddressed =
        fresh.order.title !== order.title || !isSameDelivery(fresh.delivery, lastRead)
      const isReworded = (fresh.order.remark ?? '') !== (order.remark ?? '')
      lastRead = fresh.delivery
      // An order without a client does not name the former one any more.
      Object.assign(order, { oppositeId: undefined, clientName: undefined }, fresh.order)
      if (!isCostHers) Object.assign(header, otherCostOf(fresh.order))
      if (!isDistributorHers) header.distributor = fresh.distributor
      // What she has changed herself is laid over it by the save.
      if (isSameDelivery(header.delivery, ordered)) header.delivery = ordered = fresh.delivery
      return [...(isReaddressed ? ['客户或发货方式'] : []), ...(isReworded ? ['备注'] : [])]
    },
    /** The order's delivery as it is `now`, with what she has changed. */
    deliveryOver: (now: Delivery) => keepBothDeliveries(now, ordered, header.delivery),
  }
}

export type StoreHeading = ReturnType<typeof useStoreHeading>
