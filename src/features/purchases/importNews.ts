/*
 * Fetches the 'scanImportGoodsNews' document and offers one screen's entry as a title and a
 * function that opens its link. The ref is returned empty at once and filled when the document
 * arrives; a failed fetch leaves it empty.
 */
import { shallowRef } from 'vue'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { goByName } from '@/foundation/platform'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'

interface News {
  openLink?: string
  title?: string
  openType?: number
}

type Place = 'purchaseEdit' | 'goodsEdit'

const OPENERS: Partial<Record<number, (link: string, title: string) => unknown>> = {
  0: (link) => goByName(link),
  1: (link) => openLink(link, true),
  2: (link) => openLink(link),
  3: (link, title) => openLinkInIframe(title, link),
}

/** The maker's help on the scan import for one screen. It stays empty where he has published none. */
export function useImportNews(place: Place) {
  const news = shallowRef<{ title: string; open: () => unknown }>()
  getDmsDocument<Partial<Record<Place, News>> | null>('scanImportGoodsNews').then(
    (document) => {
      const { openLink: link, title, openType } = document?.[place] ?? {}
      // An openType without an opener, such as 4, still shows the title, but open then does
      // nothing.
      if (link && title)
        news.value = { title, open: () => OPENERS[Number(openType)]?.(link, title) }
    },
    () => undefined,
  )
  return news
}
