import type { Flag } from '@/domain/goods/types'

/** A flash sale, a discount, a coupon or a live room that a notice tells of. */
export interface NoticeActivity {
  activityId: number
  activityName: string
}

/** A notice through the company's official account, as the notice service keeps it. */
export interface Notice {
  /** None before the first save. */
  id?: number
  businessType: number
  /** Whether it is switched on, or for an automatic kind the automatic notice. */
  pushFlag: Flag
  pushName: string
  pushTime: number
  /** 1 sends it at once, whatever `pushTime` says. */
  nowSend: Flag
  /** How long after its event an automatic notice goes out. */
  delayTime: number
  /** 1 all clients, 2 the categories listed, 3 the clients listed; none without clients. */
  clientRange?: number
  clientRangeIdList?: number[]
  /** 1 all fans, 2 the fans listed by their `openid`; none without fans. */
  fansRange?: number
  fansRangeIdList?: string[]
  /** The goods, by their `spuId`. */
  goodsSnList?: string[]
  activityList?: NoticeActivity[]
  /** The activity that a stored notice belongs to. */
  activityId?: number | null
  activityName?: string | null
  /** The client filter of the screens that send coupons. */
  filterDate?: number | null
  /** The period of a statement. */
  createTimeBegin?: number
  createTimeEnd?: number
  /** The debt from which a client is reminded. */
  balance?: number
  timeInterval?: number
  /** The hour of the day at which an automatic notice goes out. */
  cronTime?: number
}

/** A notice as it is listed. */
export interface NoticeRow extends Partial<Notice> {
  pushState?: number
  /** How many it goes to, or went to. */
  recipientCount?: number
  /** The document whose booking sent an automatic notice. */
  ordersSn?: string | null
}

export interface NoticeRecipient {
  id?: number
  nickname: string
  clientName: string
  sendTime?: number
  /** 1 when it arrived. */
  state?: number
}

export interface NoticeGoods {
  spuId?: number
  goodsName: string
  defaultPic: string
}

/** A client who gets no notices any more. */
export interface StoppedClient {
  clientId?: number
  clientName: string
}

/** Goods that can no longer be advertised. */
export interface StoppedGoods {
  goodsName: string
  spuId?: number
  /** 2 when the goods are stopped, else they have left the micro-shop. */
  goodsIsOnSale?: number
}

export interface LiveRoom {
  roomid: number
  name: string
  /** In milliseconds; the service sends seconds. */
  start_time?: number
}
