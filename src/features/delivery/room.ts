import type { Room } from '@/foundation/platform'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.deliveryCompanyEdit': {
      id?: number
      cainiaoCode?: string
      /** The kind with which a new company starts. */
      deliveryType?: number
      /** Called when the screen is gone, with the company's id if it was saved. */
      onLeft?: (savedId?: number) => void
    }
  }
}

export default {
  screens: {},
} satisfies Room
