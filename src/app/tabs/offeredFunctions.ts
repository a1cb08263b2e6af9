import { setting } from '@/domain/company/settings'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { Menu, menuKeys, type MenuKey } from '@/foundation/session/menu'

const STORE_DOCUMENT_RIGHTS = [
  'storeOutOrderView',
  'storeInOrderView',
  'outStoreReportView',
  'inStoreReportView',
]

/** The maker's own demonstration companies send no text messages. */
const COMPANIES_WITHOUT_SMS = [1, 8]

const offersSms = () =>
  AppContext.isShowSmartSms && !COMPANIES_WITHOUT_SMS.includes(AppContext.mainUserConfig?.cid ?? 0)

function isUsedByCompany(key: MenuKey): boolean {
  const { state, authority = '', entranceHide } = Menu[key]
  if (entranceHide) return false
  if (STORE_DOCUMENT_RIGHTS.includes(authority)) return setting('woutOrWinStore')
  switch (state) {
    case 'eventmenu.batchQuery':
    case 'eventmenu.batchFlow':
      return setting('goodsBatchEnable')
    case 'eventmenu.changeShifts':
    case 'eventmenu.trainReconciliation':
      return setting('shiftAndTrainAccounting')
    default:
      return key !== 'SMSERVICE' || offersSms()
  }
}

/** The functions that have a use in this company, in the order of the menu. */
export const offeredFunctions = () => menuKeys.filter(isUsedByCompany)

/** Those of them that the user may open. */
export const permittedFunctions = () =>
  offeredFunctions().filter((key) => getUserAccResource(Menu[key].authority))
