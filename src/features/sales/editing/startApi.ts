import { diraServices, type Envelope, unlessForbidden } from '@/foundation/core/http'
import { getAccounts } from '@/domain/accounts/api'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { getSalers, getStorehouses } from '@/domain/company/api'

/** The limited-time discount; nothing where the reply has no list of them, and it must be asked for. */
async function getRunningActivity(): Promise<{ activityId?: number } | undefined> {
  const reply = await diraServices.post<Envelope<{ activityRecordList: { id: number }[] }>>(
    '/admin/inner/appInitDataMerger/getAppInitDataMerger.ac',
    {
      orderDeliveryQuery: { deliveryType: 4 },
      activityRecordQuery: { status: 3, synOfflineStore: 1 },
    },
  )
  const running = reply.object?.activityRecordList
  return running ? { activityId: running[0]?.id ?? undefined } : undefined
}

/** What an editor needs before it can open. It fails as a whole, and can be asked for again. */
export async function getStartLists() {
  const [allDept, totalAccounts, categories, allSaler] = await Promise.all([
    getStorehouses(),
    unlessForbidden(getAccounts()),
    getCategoryList(),
    unlessForbidden(getSalers()),
  ])
  return { allDept, totalAccounts, categories, allSaler }
}

export async function getAllData() {
  const [lists, running] = await Promise.all([getStartLists(), getRunningActivity()])
  return { ...lists, running }
}
