/*
 * Plays the courier's side: the authorisation of the waybill account, the carriers' templates and
 * addresses, and the way of a parcel. The app reads these through the endpoints, while the outside
 * section has the buttons that change them. Both sides meet in the database, where the account
 * holds the level of authorisation and parcelSteps gets one row for each step after the first. The
 * number of those rows is the parcel's position in STEPS.
 */
import { html } from 'hono/html'
import type { Trace } from '@/domain/documents/delivery/types'
import { type Call, endpoint, type OutsideSection } from '../../frame/area'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { OUTSIDE_PATH } from '../../frame/outside'
import { ok, refuse } from '../../frame/replies'
import { areaText } from './areaText'
import { EXPRESS_COMPANIES, expressCompanyOf } from './expressCompanies'
import type { ExpressOrderRow } from './expressOrders'

/**
 * The values are also positions in ACCREDIT_TEXTS, so the two must keep the same order.
 */
export const ACCREDIT = { none: 0, partly: 1, fully: 2 }
const ACCREDIT_TEXTS = ['未授权', '部分授权', '已完全授权']

const accreditOf = (db: Database) => db.value<number>('SELECT accredit FROM cainiaoAccount') ?? 0

/**
 * Partial authorisation does not count here, so askedCarrier still refuses with it.
 */
export const isAuthorised = (db: Database) => accreditOf(db) === ACCREDIT.fully

/**
 * Only updates, so the account row must exist already; without one the level would go on reading
 * as 0.
 */
export const setAccredit = (db: Database, accredit: number) =>
  db.run('UPDATE cainiaoAccount SET accredit = ?', accredit)

/**
 * The order matters, as a parcel's step is found by counting its rows. No rows mean the first
 * text, four rows the last.
 */
const STEPS = [
  '商家已下单，等待揽收',
  '快递员已揽收',
  '快件已到达转运中心',
  '快递员正在派送',
  '快件已签收',
]

/** The times of the steps after the first. */
const stepTimes = (db: Database, deliverySn: string) =>
  db
    .all<{ time: number }>('SELECT time FROM parcelSteps WHERE deliverySn = ?', deliverySn)
    .map(({ time }) => time)

/**
 * The first step has no row, so four rows are enough for the five texts.
 */
export const isSigned = (db: Database, deliverySn: string) =>
  stepTimes(db, deliverySn).length >= STEPS.length - 1

/**
 * The count is read again after the insert. A parcel with one row gets its second, and the answer
 * names STEPS[2], the transit centre. The check before it keeps the count from running past the
 * last text.
 */
function moveParcel(db: Database, deliverySn: string, time = Date.now()): string {
  if (isSigned(db, deliverySn)) refuse('快件已签收')
  db.insert('parcelSteps', { deliverySn, time })
  return `${deliverySn}：${STEPS[stepTimes(db, deliverySn).length]}`
}

/**
 * The number alone may belong to more than one carrier, so the carrier's kdnCode must agree as
 * well.
 */
function traceOf({ db, input }: Call) {
  const [expCode, expNo] = [input.text('expCode'), input.text('expNo')]
  const parcel = db
    .all<ExpressOrderRow>('SELECT * FROM expressOrderRows WHERE deliverySn = ?', expNo)
    .find(({ logisticsCompanyId }) => expressCompanyOf(logisticsCompanyId)?.kdnCode === expCode)
  // A parcel without an express order is known from its first step on.
  const begun = parcel?.createTime ?? stepTimes(db, expNo)[0]
  // Orders still waiting for a number hold an empty one, so an empty question could otherwise find
  // one of them.
  if (!expNo || !begun) return refuse('暂无物流轨迹，请核对快递公司和运单号')
  // The first step shows when the waybill was issued, if that is known, and otherwise when the
  // parcel began. Two stored steps make three traces, paired with the texts by position.
  const issueTime = db.value<number>('SELECT issueTime FROM waybills WHERE deliverySn = ?', expNo)
  const traces = [issueTime ?? begun, ...stepTimes(db, expNo)].map((time, step) => ({
    acceptTime: wallClock(time).format('YYYY-MM-DD HH:mm:ss'),
    acceptStation: STEPS[step] ?? '',
  }))
  return ok<Trace>({ traces }, '查询成功')
}

/** Where the shop has signed up with every carrier. */
export const SHIPPING_ADDRESSES = [
  { province: '浙江省', city: '杭州市', district: '上城区', detail: '秋涛路128号' },
  {
    province: '浙江省',
    city: '杭州市',
    district: '萧山区',
    town: '新街街道',
    detail: '物流园6号库',
  },
]

/**
 * For SF the addresses are template/SF/1 and template/SF/2.
 */
export const standardTemplatesOf = (cpCode: string) =>
  ['一联单', '标准模板'].map((name, place) => ({
    standardTemplateName: name,
    standardTemplateUrl: `template/${cpCode}/${place + 1}`,
  }))

/**
 * Checks the authorisation before the carrier. The code is compared with cainiaoCode, so 韵达快递 is
 * found by YUNDA and not by YD.
 */
function askedCarrier({ db, input }: Call) {
  if (!isAuthorised(db)) refuse('请到物流设置界面绑定菜鸟用户')
  const carrier = EXPRESS_COMPANIES.find(({ cainiaoCode }) => cainiaoCode === input.text('cpCode'))
  return carrier ?? refuse('快递公司不存在')
}

export const courierEndpoints = [
  endpoint('/ths/zel/cainiao/isSign.ac', ({ db }) => ok({ accredit: accreditOf(db) })),
  endpoint('/ths/zel/cainiao/createOauthUrl.ac', ({ origin, shop }) =>
    ok(`${origin}${OUTSIDE_PATH}?shop=${shop}#courier`),
  ),
  endpoint('/ths/zel/cainiao/resetCainiaoAuth.ac', ({ db }) => {
    setAccredit(db, ACCREDIT.none)
    return ok()
  }),
  endpoint('/ths/zel/logisticOrderOnline/getConvenientTemplateUrl.ac', (call) =>
    ok([{ standardTemplateDOs: standardTemplatesOf(askedCarrier(call).cainiaoCode) }]),
  ),
  endpoint('/ths/zel/deliveryCompanyInfo/subscriptionQuery.ac', (call) => {
    // Called only for its refusals; the addresses are the same for every carrier.
    askedCarrier(call)
    const branchAccountCols = [{ shippAddressCols: SHIPPING_ADDRESSES }]
    return ok({ waybillApplySubscriptionCols: [{ branchAccountCols }] })
  }),
  endpoint('/ths/zel/getLogisticsInfo.ac', traceOf),
]

/**
 * An order without a number has no parcel to show yet.
 */
const PARCELS = `SELECT * FROM expressOrderRows WHERE deliverySn != '' ORDER BY id DESC LIMIT 8`
const CANCELLED = 'SELECT deliverySn FROM waybills WHERE isCancelled ORDER BY id DESC LIMIT 5'

function receiverOf(parcel: ExpressOrderRow) {
  const { recipientProvincesId, recipientCityId, recipientCountyId } = parcel
  const area = areaText(recipientProvincesId, recipientCityId, recipientCountyId)
  return `${parcel.recipientName} ${area}${parcel.recipientDetailsAddr}`
}

export const courierSection: OutsideSection = {
  id: 'courier',
  title: '快递公司',
  render({ db, form }) {
    const parcels = db.all<ExpressOrderRow>(PARCELS).map((parcel) => {
      const { deliverySn } = parcel
      // Carries the number back to the move action when the button is pressed.
      const field = html`<input type="hidden" name="deliverySn" value="${deliverySn}" />`
      return html`<li>
        ${deliverySn} · ${STEPS[stepTimes(db, deliverySn).length]}
        <small>${receiverOf(parcel)}</small>
        ${isSigned(db, deliverySn) ? '' : form('move', '下一站', field)}
      </li>`
    })
    // Cancelled numbers are shown without a button, as they travel no further.
    const cancelled = db
      .all<{ deliverySn: string }>(CANCELLED)
      .map(({ deliverySn }) => html`<li>${deliverySn} · 已取消</li>`)
    return html`<p>电子面单账号：${ACCREDIT_TEXTS[accreditOf(db)]}</p>
      ${form('authorise', '完全授权')} ${form('authorisePartly', '部分授权')}
      <small>最近的运单</small>
      <ul>
        ${parcels} ${cancelled}
      </ul>`
  },
  actions: {
    authorise({ db }) {
      setAccredit(db, ACCREDIT.fully)
      return '已授权，请回到应用'
    },
    authorisePartly({ db }) {
      setAccredit(db, ACCREDIT.partly)
      return '只授权了一部分，还不能订阅电子面单'
    },
    move({ db, input }) {
      const deliverySn = input.text('deliverySn')
      const isKnown = db.get('SELECT 1 FROM expressOrderRows WHERE deliverySn = ?', deliverySn)
      // The number must not be empty, since orders without one would match the query too.
      return deliverySn && isKnown ? moveParcel(db, deliverySn) : refuse('运单不存在或已取消')
    },
  },
}
