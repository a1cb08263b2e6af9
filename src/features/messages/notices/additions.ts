import type { Notice, NoticeActivity } from './types'

interface GivenActivity {
  id: number
  name: string
  /** A notice of it cannot go out later. */
  endTime?: number
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.noticeSetting': {
      /** The kind: a key of `configConstant`. Without one, a notice is about goods. */
      type?: string
      /** A stored notice to change. */
      noticeItem?: Partial<Notice>
      /** The one activity whose notice is meant. */
      flashSaleParams?: GivenActivity & { state?: number }
      couponParams?: GivenActivity & { clientTypeStatus?: number }
      /** Goods to tell of, by `goodsSn` and by `spuId`. */
      goodsSnArr?: string[]
      spuIdsArr?: (number | string)[]
      /** The activity to begin with. */
      sendSelectFlashLists?: NoticeActivity[]
      sendSelectDiscountList?: NoticeActivity[]
      /** The client and the period of a statement. */
      accountParams?: Partial<Notice>
    }
    'eventmenu.noticeRecord': {
      /** Only the notices of this flash sale, discount or coupon. */
      toNoticePlan?: boolean
      activityId?: number
    }
    'eventmenu.wechatNoticeMain': { type?: string }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** Notices through the official account were planned, sent or deleted. */
    notices: undefined
  }
}
