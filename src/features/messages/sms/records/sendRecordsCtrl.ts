/*
 * Drives the list of sent messages and the counts beside it. The filters feed both: the counts
 * depend on the period alone, while the list takes every filter and the template name. The name
 * and the send state are also written to the caller's kept object, so a later opening with the
 * same object starts from them. The other filters begin afresh.
 */
import { toRef, watch } from 'vue'
import { useLoad } from '@/foundation/platform'
import { useFilters, usePagedList } from '@/foundation/widgets'
import type { ClientItem } from '@/domain/goods/types'
import {
  clientFilter,
  clientItemFilter,
  type ChosenClient,
} from '@/features/clients/pickers/clientFilter'
import { getSmsBill, getSmsSendBillCount } from '../campaignApi'
import type { SmsDocument } from '../types'
import { billFields, periodBounds, usualPeriod, type BillFilters } from './billFilters'

/**
 * A sendState of 1 is success and 0 is failure; left out, it asks for both.
 */
interface RecordFilters extends BillFilters {
  client?: ChosenClient
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  sendState?: number
}

/** What stays of a search when the records are closed, and opened again from the same screen. */
export interface KeptSearch {
  tempName: string
  sendState?: number
}

export function useSendRecords(kept: KeptSearch, document?: SmsDocument) {
  const filters = useFilters<RecordFilters>(
    () => ({ period: usualPeriod() }),
    (draft) => [
      ...billFields(document, draft),
      clientFilter('client'),
      clientItemFilter('clientItem'),
      {
        kind: 'chips',
        key: 'sendState',
        label: '发送状态',
        options: [
          { value: 1, text: '成功' },
          { value: 0, text: '失败' },
        ],
      },
    ],
  )
  // The kept state goes in before the list is set up, so its query starts out with it.
  filters.set({ sendState: kept.sendState })
  watch(filters.values, ({ sendState }) => (kept.sendState = sendState))
  // Linked to the kept object and not copied, so typing a name changes it there at once and needs
  // no watcher.
  const tempName = toRef(kept, 'tempName')

  const counts = useLoad(() => getSmsSendBillCount(periodBounds(filters.values.value.period)), {
    query: () => filters.values.value.period,
  })

  const list = usePagedList({
    query: () => {
      // sendState needs ?? further down: with ||, the 0 for failed messages would turn into an
      // empty text, and the filter would be lost.
      const { period, modalItem, categoryItem, client, clientItem, ...rest } = filters.values.value
      return {
        ...periodBounds(period),
        templateName: tempName.value,
        moduleId: modalItem?.id ?? '',
        categoryId: categoryItem?.id ?? '',
        clientId: client?.val ?? '',
        clientItem: clientItem?.id ?? '',
        sendState: rest.sendState ?? '',
      } as const
    },
    load: getSmsBill,
    key: ({ batchId }) => batchId,
  })
  // A retry or a pull of the list brings what was lost beside it.
  watch(list.starts, () => counts.failure.value && counts.reload())

  return { tempName, filters, counts, list }
}
