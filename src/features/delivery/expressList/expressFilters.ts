/*
 * Describes the filters of the express order list, from their starting values and fields to the
 * query that is sent. Companies, carriers, senders and clients are held as whole objects, so that
 * the filter can show a name, and `expressQuery` reduces them to their ids. The kind of order
 * decides whether subscription is offered as a field and also whether it is sent, so these two
 * conditions have to stay alike.
 */
import { pickDeliveryCompany, pickExpressCompany } from '@/domain/documents/delivery/companies'
import {
  type DeliveryCompany,
  type DeliverySender,
  DeliveryServiceType,
  type ExpressCompany,
} from '@/domain/documents/delivery/types'
import { type ListParty, yesOrNoFilter } from '@/domain/documents/list/listFilters'
import type { YesOrNo } from '@/domain/documents/types'
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { getDayBeginStr, getOffsetDayBeginStr } from '@/foundation/core/time/dates'
import { scanCode } from '@/foundation/services'
import { type FilterField, type Period, presetPeriod, type WithGaps } from '@/foundation/widgets'
import { BUSINESS_STATUS } from '../expressTypes'
import { pickSender } from '../pickers/senders'

/**
 * A field that is absent sets no limit. The keys are those of the filter fields, not those of the
 * query: `client` becomes `clientId`, for instance.
 */
export interface ExpressFilters {
  period?: Period
  orderSn?: string
  businessSn?: string
  businessStatus?: number
  client?: ListParty
  recipientName?: string
  recipientCellphone?: string
  recipientFullAddr?: string
  deliverySn?: string
  remark?: string
  sender?: DeliverySender
  carrier?: ExpressCompany
  company?: DeliveryCompany
  isPrinted?: YesOrNo
  isSubscribed?: YesOrNo
}

/**
 * `as const` keeps the literal names, from which the list screen takes the type of its period
 * buttons.
 */
export const PERIODS = ['today', 'yesterday', 'thisWeek', 'thisMonth'] as const

/** A document's express orders are listed whatever their day. */
export const usualFilters = (businessSn?: string): ExpressFilters =>
  businessSn ? { businessSn } : { period: presetPeriod('today') }

/**
 * The type parameter keeps the key as a literal, so it can be checked against `ExpressFilters`.
 */
const text = <Key extends string>(key: Key, label: string) =>
  ({ kind: 'text', key, label }) as const

/**
 * A condition that fails leaves false in the array, which `WithGaps` allows. `hasPeriod` is false
 * for the orders of a single document, since these start without a period.
 */
export const expressFilterFields = (
  deliveryType: number,
  hasPeriod: boolean,
): WithGaps<FilterField<ExpressFilters>> => [
  hasPeriod && {
    kind: 'period',
    key: 'period',
    label: '业务日期',
    presets: PERIODS,
    maxDays: Infinity,
    uncounted: true,
  },
  deliveryType === DeliveryServiceType.cainiao &&
    yesOrNoFilter('isSubscribed', '订阅状态', '已订阅', '未订阅'),
  yesOrNoFilter('isPrinted', '打印状态', '已打印', '未打印'),
  {
    kind: 'chips',
    key: 'businessStatus',
    label: '单据状态',
    options: [
      { value: BUSINESS_STATUS.valid, text: '正常' },
      { value: BUSINESS_STATUS.revoked, text: '已撤销' },
    ],
  },
  { ...text('deliverySn', '运单号'), scan: () => scanCode() },
  text('businessSn', '业务单号'),
  text('orderSn', '快递单编号'),
  clientFilter('client'),
  text('recipientName', '收件人'),
  text('recipientCellphone', '收件人电话'),
  text('recipientFullAddr', '收件地址'),
  text('remark', '备注'),
  {
    kind: 'picker',
    key: 'company',
    label: '物流公司',
    // The current choice is passed on by its id, which is undefined as long as nothing is chosen.
    pick: (current) => pickDeliveryCompany({ selected: current?.id, readonly: true }),
    text: ({ name }) => name,
  },
  {
    kind: 'picker',
    key: 'carrier',
    label: '快递公司',
    pick: (current) => pickExpressCompany(current?.id),
    text: ({ name }) => name,
  },
  {
    kind: 'picker',
    key: 'sender',
    label: '发件人',
    pick: (current) => pickSender({ selected: current?.id, readonly: true }),
    // A sender may have no name, and the text is then empty.
    text: ({ senderName }) => senderName ?? '',
  },
]

/** Every key is sent, an empty one too. The times are the phone's. */
export function expressQuery(deliveryType: number, filters: ExpressFilters) {
  const { period } = filters
  // `period.end` is the last day that counts, so the upper limit is the start of the day after. A
  // period of 10 March alone runs from 03-10 00:00:00 to 03-11 00:00:00. Without a period both
  // limits are undefined here.
  const query = {
    deliveryType,
    businessTimeBegin: period && getDayBeginStr(period.begin),
    businessTimeEnd: period && getOffsetDayBeginStr(period.end, 1),
    orderSn: filters.orderSn,
    businessSn: filters.businessSn,
    businessStatus: filters.businessStatus,
    clientId: filters.client?.val,
    recipientName: filters.recipientName,
    recipientCellphone: filters.recipientCellphone,
    recipientFullAddr: filters.recipientFullAddr,
    deliverySn: filters.deliverySn,
    remark: filters.remark,
    deliverySenderId: filters.sender?.id,
    isPrinted: filters.isPrinted,
    logisticsCompanyId: filters.carrier?.id,
    deliveryCompanyId: filters.company?.id,
    ...(deliveryType === DeliveryServiceType.cainiao && { isSubscribed: filters.isSubscribed }),
  }
  // `??` replaces only null and undefined, so a 0 for not printed is sent as 0; with `||` it would
  // be lost. For ordinary orders `isSubscribed` was not put into the query and so gets no key, not
  // even an empty one.
  return Object.fromEntries(Object.entries(query).map(([key, value]) => [key, value ?? '']))
}
