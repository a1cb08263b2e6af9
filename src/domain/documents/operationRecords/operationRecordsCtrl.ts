/*
 * Keeps the filters of the operation log screen (document number, period, sort direction) and the
 * paged list that is loaded with them.
 */
import { ref } from 'vue'
import { useScreen } from '@/foundation/platform'
import { presetPeriod, usePagedList } from '@/foundation/widgets'
import { getOperationRecordsList } from './operationsApi'

export function useOperationRecords() {
  const { params } = useScreen<'eventmenu.operationRecords'>()
  const orderSn = ref(params.orderSn ?? '')
  const period = ref(presetPeriod('last7Days'))
  const sord = ref<'asc' | 'desc'>('desc')

  const list = usePagedList({
    // A function, so that each call reads the filters as they are then, not as they were at setup.
    query: () => ({
      startOperateTime: period.value.begin,
      endOperateTime: period.value.end,
      orderSn: orderSn.value,
      sord: sord.value,
    }),
    load: getOperationRecordsList,
    key: ({ id }) => id,
  })

  function operationChangeSord() {
    sord.value = sord.value === 'desc' ? 'asc' : 'desc'
  }

  return { orderSn, period, sord, list, operationChangeSord }
}
