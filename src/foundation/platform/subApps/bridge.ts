import type { Ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import type { Visit } from '../visits'

/** A page of another app, as its layout screen names it. */
export interface SubPage {
  /** The page's path in its app, and the name under which its parameters are stored. */
  subUrl?: string
  isPrintSub?: boolean
  /** The page's name where there is no path. */
  name?: string
  params?: object
  query?: object
}

/** The main app's screen behind a page of another app. The page's windows and guards are its. */
export interface PageContext {
  app: 'subApp' | 'printSubApp'
  pageName: string
  visit: Visit
  /** Where the page is drawn. */
  place: Readonly<Ref<HTMLElement | null>>
}

/** The interceptor that leads to them has stored their parameters. */
const SALE_ORDER_STATES = ['eventmenu.sub_saleOrderDetail', 'eventmenu.sub_saleOrderEdit']

/**
 * Hands a page to its app. The jump path becomes the address of the visit and not an entry of the
 * history of its own, so that one press of the back button leaves the page.
 */
export function installBridge(visit: Visit, page: SubPage, place: PageContext['place']): void {
  const { subUrl = '', name = '', isPrintSub, params = {}, query = {} } = page
  const { microAppGlobalData: shared, setGlobalData } = AppContext
  const app = isPrintSub ? 'printSubApp' : 'subApp'
  const pageName = subUrl || name
  visit.address = shared ? `${shared.appConfig[app]?.baseroute}/${subUrl}` : subUrl

  if (pageName && !SALE_ORDER_STATES.includes(visit.name)) {
    shared?.globalRouterParams.add({ name: pageName, params, query })
  }
  setGlobalData?.({ pageContext: { app, pageName, visit, place } })
}
