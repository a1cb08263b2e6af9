import type { PictureAsker } from '@/domain/goods/pictureSearch'
import type { SearchResult } from './pictureSearch/pictureTypes'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.aiAssistant': {
      /** 1 to 5: marketing texts, short videos, marketing plans, client care, selling points. */
      tabId?: number
      /** Asked on that tab as soon as its history has been read. */
      inputContent?: string
      /** The JSON text of `clientId` and `clientName`, for client care. */
      client?: string
      /** The JSON text of `goodsId`, `goodsName` and `goodsSn`, for selling points. */
      goods?: string
    }
    'eventmenu.aiAssistantSetting': object

    'eventmenu.uploadImage': object
    'eventmenu.searchResult': SearchResult & {
      /** The photo that was searched with. */
      url: string
      /** The editor that looks for goods. */
      asker?: PictureAsker
    }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** What the assistant knows of the company's shop has changed. */
    agentProfile: undefined
  }
}
