import { AppContext } from '@/foundation/core/appContext'
import { SALE_ORDER_TYPE } from '@/foundation/core/constants/saleOrderType'
import { diraServices, type Envelope, unlessFailed } from '@/foundation/core/http'
import { toastShow, withSpinner } from '@/foundation/platform'
import type { Interceptor, Target } from '@/foundation/platform/navigation'
import { getAndroidVerion, getIOSersion } from '@/foundation/plugins/deviceFacts'
import type { HomeTextileMark } from '@/foundation/session/types'
import { subAppRefusal } from './subAppRules'

/** Orders of home textiles have pages of their own in the second sub-app. */
const SUB_APP_PAGES: Record<string, string> = {
  'eventmenu.saleEdit': 'saleOrderEdit',
  'eventmenu.saleDetail': 'saleOrderDetail',
}

/** What the state of a sub-app's page is given: the page, and the visit that it stands for. */
export interface SubAppEntry {
  subAppUrl: string
  state: string
  params: object
}

interface OrderParams {
  ordersSn?: string
  orderIndustryType?: number
}

/** The `orderIndustryType` of each of these orders. Those that cannot be looked up are missing. */
export async function getOrderIndustryTypes(orderSns: string[]): Promise<Map<string, number>> {
  if (orderSns.length === 0) return new Map()
  const reply = await unlessFailed(
    diraServices.post<Envelope<HomeTextileMark[]>>(
      '/admin/inner/sale/queryHomeTextileListByOrderSns.ac',
      orderSns,
      { ignoreError: true },
    ),
  )
  const { HOME_TEXTILE, DEFAULT } = SALE_ORDER_TYPE
  return new Map(
    reply?.object?.map(({ orderSn, isHomeTextile }) => [
      orderSn ?? '',
      (isHomeTextile === 1 ? HOME_TEXTILE : DEFAULT).id,
    ]),
  )
}

/** An order that cannot be looked up opens as an ordinary one. */
async function getOrderIsHomeTextile(ordersSn: string): Promise<boolean> {
  return (await getOrderIndustryTypes([ordersSn])).get(ordersSn) === SALE_ORDER_TYPE.HOME_TEXTILE.id
}

function routeToSubApp(entry: SubAppEntry): Target | false {
  const refusal = subAppRefusal({
    androidVersion: getAndroidVerion(),
    iosVersion: getIOSersion(),
    hasCustomElements: 'customElements' in window,
    userAgent: navigator.userAgent,
  })
  if (refusal) toastShow(refusal)
  const handedOver = AppContext.microAppGlobalData?.globalRouterParams
  for (const page of Object.values(SUB_APP_PAGES)) handedOver?.del(page)
  handedOver?.add({ name: entry.subAppUrl, params: entry.params, query: {} })
  return !refusal && { name: `eventmenu.sub_${entry.subAppUrl}`, params: entry }
}

export const rerouteHomeTextileOrders: Interceptor = async ({ name, params }) => {
  const subAppUrl = SUB_APP_PAGES[name]
  const { ordersSn, orderIndustryType }: OrderParams = params
  if (!subAppUrl || !ordersSn || orderIndustryType === SALE_ORDER_TYPE.DEFAULT.id) return undefined

  const isHomeTextile =
    orderIndustryType === SALE_ORDER_TYPE.HOME_TEXTILE.id ||
    (await withSpinner(getOrderIsHomeTextile(ordersSn)))
  return isHomeTextile ? routeToSubApp({ subAppUrl, state: name, params }) : undefined
}
