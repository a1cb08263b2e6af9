import type { ThirdPartyImport } from './types'

interface PaperParams {
  thirdPartyImport: ThirdPartyImport
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.aiScanStoreInOrder': Record<string, never>
    /** `isUpdate`: the result screen is open already, and reads the paper again by the new rules. */
    'eventmenu.aiScanStoreInOrderRuler': PaperParams & { isUpdate?: boolean }
    'eventmenu.aiScanStoreInOrderDetails': PaperParams
    'eventmenu.aiScanStoreInOrderDetailsNew': PaperParams
  }
}
