/** What the fields of an automatic notice are, beside its switch. */
export type NoticeField = 'delay' | 'debt' | 'interval' | 'hour'

interface NoticeKind {
  businessType: number
  title: string
  /** Its kind in the list of notices. Only what is sent once is listed so. */
  label?: string
  /** It can go out at once. What goes out by itself has no time of its own. */
  isContainNowSendType?: true
  isShowClient?: true
  isShowFans?: true
  isShowSelectGoodsModal?: true
  /** What an automatic notice does for the shop, and how it is set. */
  purpose?: string
  fields?: readonly NoticeField[]
  /** The notice service's request for its settings. */
  config?: string
  /** Written to the usage log when its records are opened. */
  recordLog: string
  recordLogRemark: string
}

const logged = (type: string) => ({
  recordLog: `noticeSetting-${type}-openNoticeRecord`,
  recordLogRemark: '点击【通知记录】',
})

const audience = { isContainNowSendType: true, isShowClient: true, isShowFans: true } as const
const CONFIG = 'componentPushEventConfig/config'

/** The kinds of notice, by their type key. One editor serves them all. */
export const configConstant = {
  goods: {
    businessType: 1,
    title: '商品通知',
    label: '商品',
    ...audience,
    ...logged('goods'),
    isShowSelectGoodsModal: true,
  },
  flashSale: {
    businessType: 3,
    title: '秒杀通知',
    label: '秒杀',
    ...audience,
    ...logged('flashSale'),
  },
  coupon: {
    businessType: 4,
    title: '优惠券通知',
    label: '优惠券',
    ...audience,
    ...logged('coupon'),
  },
  live: { businessType: 5, title: '直播通知', label: '直播', ...audience, ...logged('live') },
  account_statement: {
    businessType: 11,
    title: '对账单通知',
    label: '对账单',
    isContainNowSendType: true,
    ...logged('accountStatement'),
  },
  discount: {
    businessType: 12,
    title: '限时折扣通知',
    label: '限时折扣',
    ...audience,
    ...logged('discount'),
  },
  outbound_logistics: {
    businessType: 9,
    title: '发货通知',
    ...logged('outbound'),
    purpose: '出库后，客户在微信收到发货和物流信息',
    fields: ['delay'],
    config: `${CONFIG}/getStoreWoutPushEvent`,
  },
  saleOrder: {
    businessType: 2,
    title: '开单通知',
    ...logged('saleOrder'),
    purpose: '开单后，客户在微信收到单据，可以随时查看',
    fields: ['delay'],
    config: `${CONFIG}/getSalePushEvent`,
  },
  integral: {
    businessType: 6,
    title: '积分通知',
    ...logged('integral'),
    purpose: '积分变动时，客户在微信收到通知',
    config: `${CONFIG}/getClientPoinPushEvent`,
  },
  balance: {
    businessType: 8,
    title: '余额通知',
    ...logged('balance'),
    purpose: '充值、收款后，客户在微信收到余额变动',
    config: `${CONFIG}/getBanlancePushEvent`,
  },
  debt: {
    businessType: 10,
    title: '欠款提醒',
    ...logged('debt'),
    purpose: '欠款达到金额的客户，会定期在微信收到提醒',
    fields: ['debt', 'interval', 'hour'],
    config: `${CONFIG}/getClientDebtPushEvent`,
  },
  distribution: {
    businessType: 7,
    title: '分销通知',
    ...logged('distribution'),
    purpose: '有新的佣金时，分销员在微信收到通知',
    config: `${CONFIG}/getDistributionPushEvent`,
  },
  couponMaturity: {
    businessType: 13,
    title: '优惠券到期通知',
    ...logged('couponMaturity'),
    purpose: '优惠券快到期时，领取的客户在微信收到提醒',
    fields: ['hour'],
    config: 'componentPushEventRecord/config/getCouponExpireEvent',
  },
} as const satisfies Record<string, NoticeKind>

export type NoticeType = keyof typeof configConstant

/** Without a type, or with one that is not known, a notice is about goods. */
export const noticeTypeOf = (type = ''): NoticeType =>
  Object.keys(configConstant).includes(type) ? (type as NoticeType) : 'goods'

export const kindOf = (type: NoticeType): NoticeKind => configConstant[type]

export function typeOfBusiness(businessType?: number): NoticeType | undefined {
  const types = Object.keys(configConstant) as NoticeType[]
  return types.find((type) => configConstant[type].businessType === businessType)
}
