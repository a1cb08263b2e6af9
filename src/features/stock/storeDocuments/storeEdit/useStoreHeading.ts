import { reactive } from 'vue'
import { pickSaler } from '@/domain/company/pickers/salers'
import { openDeliveryWindow } from '@/domain/documents/delivery/deliveries'
import { pickBusinessDate } from '@/domain/documents/editor/businessDate'
import type { EditedHeader } from '@/domain/documents/editor/types'
import { defineWindow } from '@/foundation/platform'
import { editorDelivery } from '../deliveryPolicy'
import { type Door, OUT } from '../doors'
import { useDistributorHint } from './distributorHint'
import type { StoreOpening } from './opening'

const openOtherCost = defineWindow(() => import('@/domain/documents/parts/OtherCostWindow.vue'))

/** What the keeper says besides the quantities. */
export function useStoreHeading(door: Door, { order, delivery, distributor }: StoreOpening) {
  const { otherCost = 0, otherAccountItemId: id, otherAccountItemName: name = '' } = order
  const otherAccountItem: EditedHeader['otherAccountItem'] = id ? { id, name } : undefined
  const header = reactive({
    ...{ delivery, distributor, otherCost, otherAccountItem },
    businessTime: Date.now(),
    remark: '',
  })
  const hint = useDistributorHint(door)

  return {
    header,
    isDistributorNew: hint.isPending,
    async chooseBusinessDate() {
      header.businessTime = (await pickBusinessDate(header.businessTime)) ?? header.businessTime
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
      const { otherCost, otherAccountItem } = header
      Object.assign(header, await openOtherCost({ otherCost, otherAccountItem }))
    },
  }
}

export type StoreHeading = ReturnType<typeof useStoreHeading>
