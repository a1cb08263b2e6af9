import { diraServices, type Envelope, HttpActionConstant } from '@/core/http'
import { getAccounts } from '@/finance/accountApi'
import { getCategoryList } from '@/good/dictionaryApi'
import { getStorehouses } from '@/store/storehouseApi'
import type { Saler } from './types'

/** The staff of the user's stores. */
export async function getSalers(): Promise<Saler[]> {
  const reply = await diraServices.httpCacheGet.get<{ optionList?: Saler[] }>(
    HttpActionConstant.COMPANYUSERBYCOMSTORE,
  )
  return reply.optionList ?? []
}

async function getRunningActivityId(): Promise<number | undefined> {
  const reply = await diraServices.post<
    Envelope<{ activityRecordList?: { id: number }[] } | undefined>
  >('/admin/inner/appInitDataMerger/getAppInitDataMerger.ac', {
    orderDeliveryQuery: { deliveryType: 4 },
    activityRecordQuery: { status: 3, synOfflineStore: 1 },
  })
  return reply.object?.activityRecordList?.[0]?.id
}

/** What a sale editor needs before it can open. It fails as a whole, and can be asked for again. */
export async function getAllData() {
  const [storehouses, accounts, categories, salers, activityId] = await Promise.all([
    getStorehouses(),
    getAccounts(),
    getCategoryList(),
    getSalers(),
    getRunningActivityId(),
  ])
  return { storehouses, accounts, categories, salers, activityId }
}
