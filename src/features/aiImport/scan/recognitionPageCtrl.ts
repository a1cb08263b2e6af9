import { onScopeDispose, type Ref } from 'vue'
import { PURCHASE_RETURN } from '@/features/purchases/kinds'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isDevelopment, ServerConfig } from '@/foundation/core/serverConfig'
import { checkRight, go, useScreen } from '@/foundation/platform'
import { handleMessage } from '@/foundation/services/links/frameMessages'
import { readPaper } from '../rules/paper'

/** The time asks for a fresh copy of the page. What follows the "#" is read by the page itself. */
function recognitionAddress(): string {
  const now = Date.now()
  const [site, query] = isDevelopment()
    ? ['devapp', `env=dev&client=zel&random=${now}`]
    : ['app', `client=zel&envv=${now}&random=${now}`]
  return `${ServerConfig.cdnServer}/${site}/order-import-front/index.html#/import?${query}`
}

/** Hears the recognition page in this frame, and no other window of its site. */
export function useRecognitionPage(frame: Readonly<Ref<HTMLIFrameElement | null>>) {
  const { isShown } = useScreen()
  const currentUrl = recognitionAddress()
  const { origin } = new URL(currentUrl, location.href)

  function hear(message: MessageEvent) {
    if (!isShown.value || message.origin !== origin) return
    return handleMessage(message, frame.value?.contentWindow, {
      importResult({ object }) {
        // A paper is matched for long. Whoever may store neither of its orders need not begin.
        const mayBuy = getUserAccResource('purchaseOrderSaveDraft')
        if (!mayBuy && !checkRight(PURCHASE_RETURN.rights.edit)) return undefined
        const thirdPartyImport = readPaper(object.thirdPartyImport)
        return go('eventmenu.aiScanStoreInOrderRuler', { thirdPartyImport })
      },
    })
  }
  window.addEventListener('message', hear)
  onScopeDispose(() => window.removeEventListener('message', hear))

  return { currentUrl }
}
