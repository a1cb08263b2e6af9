/*
 * Feeds the head above one client's sales. `useClientHead` starts two independent requests at
 * once, for the client and for the latest sale, and each fills its own ref when it arrives. The
 * functions it returns read those refs at the moment they are called, so they work before the
 * answers are there.
 */
import { ref, shallowRef } from 'vue'
import { getReportPage } from '@/domain/reporting/api'
import { beijingDays } from '@/domain/reporting/rules/times'
import { getClient } from '@/features/clients/api'
import {
  type BoughtRow,
  BUYING_REPORTS,
  WITHOUT_CLIENT,
} from '@/features/clients/parts/buying/types'
import { callUp } from '@/features/clients/quickActions'
import type { Client } from '@/features/clients/types'
import { AppContext } from '@/foundation/core/appContext'
import { getOffsetDayBegin } from '@/foundation/core/time/dates'
import { lastTimeFilter } from '@/foundation/core/time/durations'
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { checkRight, go, reportFailure, showAlert } from '@/foundation/platform'
import type { ChosenClient } from './additions'

const DAYS_LOOKED_BACK = 180

/** The moment of the latest line that was sold to her within half a year. */
async function getLastBusinessTime(clientId?: number): Promise<number | undefined> {
  const now = Date.now()
  // Sorted by time with the latest first, so the first row of page 1 is the one wanted. Without a
  // client id, `WITHOUT_CLIENT` takes the place of the id.
  const query = {
    ...beijingDays({ begin: getOffsetDayBegin(now, -DAYS_LOOKED_BACK).getTime(), end: now }),
    page: 1,
    orderStatus: 2,
    sidx: 'businessTime',
    sord: 'desc',
    ...(clientId ? { clientId, businessType: -1 } : WITHOUT_CLIENT),
  }
  const sending = { sends: 'form', ignoreError: true } as const
  const { rows } = await getReportPage<BoughtRow>(BUYING_REPORTS.detail, query, sending)
  return rows[0]?.businessTime ?? undefined
}

/** The client over her sales: who she is, when she last bought, and how to reach her. */
export function useClientHead({ clientId }: ChosenClient) {
  const client = shallowRef<Client>()
  const lastBusinessTime = ref<number>()
  if (clientId) getClient(clientId).then((found) => (client.value = found), reportFailure)
  // A failure here is swallowed and leaves the time unset, so the head merely lacks that text. A
  // failure to get the client is reported.
  getLastBusinessTime(clientId).then(
    (time) => (lastBusinessTime.value = time),
    () => undefined,
  )

  return {
    client,
    lastBought: () =>
      lastBusinessTime.value ? `最近拿货 ${lastTimeFilter(lastBusinessTime.value)}` : '',
    call() {
      const number = client.value?.cellphone
      return shownNumber(number) ? callUp(number) : showAlert('该客户没有电话号码')
    },
    // Stops at the first condition that fails: without an id the right is not even checked, so no
    // message appears.
    visit: () =>
      clientId &&
      checkRight('clientView', { toast: '没有查看客户权限,请联系管理员处理' }) &&
      go(AppContext.clientDetailState, { id: clientId, lastBusinessTime: lastBusinessTime.value }),
  }
}
