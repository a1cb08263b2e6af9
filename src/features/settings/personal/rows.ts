/*
 * Lays out the personal settings as sections of rows, in one order for retail companies and
 * another for the rest. Each row carries its current value and a setter that writes back into the
 * `values` it was built from. Rows that do not apply turn into gaps, falsy entries in the list.
 * Since values and conditions are read while the rows are built, the sections have to be built
 * again after a change.
 */
import { setting } from '@/domain/company/settings'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { DefaultPayments } from '@/foundation/core/constants/payments'
import {
  downPictureQualityList,
  pictureQualityList,
} from '@/foundation/core/constants/pictureQuality'
import { device } from '@/foundation/core/device'
import type { Option, WithGaps } from '@/foundation/widgets'
import type { PersonalValues } from './personSettingCtrl'
import type { Preferences } from './preferences'
import type { PushFlags } from './types'

type Value = boolean | number | string

/** A switch, or with `options` a choice. */
export interface ValueRow {
  label: string
  hint?: string
  /** The key of a help document. */
  help?: string
  options?: Option<Value>[]
  value: Value
  set(value: Value): void
}

/** Opens a window with further rows. */
export interface WindowRow {
  label: string
  title: string
  rows(): WithGaps<ValueRow>
}

interface Section {
  title?: string
  rows: WithGaps<ValueRow | WindowRow>
}

/**
 * Turns lists with numeric values into options, renaming `label` to `text`.
 */
const optionsOf = (list: readonly { value: number; label: string }[]) =>
  list.map(({ value, label }) => ({ value, text: label }))
/**
 * Keeps the order in which the keys are written: `web` followed by the spread `MINI_PROGRAMS`
 * gives web, common, deposit.
 */
const named = (texts: Record<string, string>) =>
  Object.entries(texts).map(([value, text]) => ({ value, text }))

/**
 * Both the ticket row and the mini program row offer these keys. The rules in `preferences.ts`
 * compare with the same strings, so a key must be changed in both places.
 */
const MINI_PROGRAMS = { common: '通用小程序', deposit: '自有小程序' }
/**
 * The values match the two that `preferencesOf` lets through for `defaultKeyBoard`.
 */
const KEYBOARDS = [
  { value: 1, text: '普通键盘' },
  { value: 2, text: '数字键盘' },
]
const KEYBOARD_HINT = '销售、采购、盘点、调拨单搜索界面默认的键盘类型'
const NOT_ON_IOS = '苹果设备暂不支持默认键盘类型配置'
const PUSH_HINT = '开启后，有待出库或待入库单据生成便会收到消息推送。'

/**
 * `relation` is the word for lower or higher, which is all that differs between the two clearing
 * hints.
 */
const clearingHint = (relation: string) =>
  `开启后，当商品调整后的价格${relation}客户上次销售价时，将会清空此部分客户的上次销售价记录，新开单时价格将默认为最新商品销售价/商品客户分类价;批量调整商品价格时，约30分钟内可完成上次价的更新。`

/**
 * Ties a row to one member of an object. `value` is a snapshot taken now, while `set` writes to
 * the holder itself, so a row shows a new value only once it is built again.
 */
function bind<Holder>(holder: Holder, key: keyof Holder, label: string, hint?: string): ValueRow {
  const set = (value: Value) => void Object.assign(holder as object, { [key]: value })
  return { label, hint, value: holder[key] as Value, set }
}

/** The one set of personal settings, laid out for a wholesale or for a retail company. */
export function personalSections(
  values: PersonalValues,
  choosePayment: (way: number) => void,
): Section[] {
  // The controller replaces `values.config` and `values.push` when a load ends. Rows built before
  // that would go on writing to the former objects.
  const { config, push } = values
  const isRetail = AppContext.isRetailAttributeType
  // Without `options` the row is a switch, with them a choice.
  const row = (
    key: keyof Preferences,
    label: string,
    hint?: string,
    options?: Option<Value>[],
  ) => ({
    ...bind(config, key, label, hint),
    options,
  })
  /** The retail layout ends its hints with a full stop. */
  const ended = (hint: string) => (isRetail ? `${hint}。` : hint)
  // Gives undefined when the push flags could not be loaded, which leaves a gap instead of a
  // switch with an invented state.
  const pushRow = (key: keyof PushFlags, label: string, hint?: string) =>
    push && bind(push, key, label, hint)

  // prettier-ignore
  const sharing = () => [
    row('orderShareType', '单据内分享方式', '该配置会影响【销售单】、【销售退货单】中【分享】的默认分享方式。',
      named({ eachTime: '每次询问', shareOrder: '分享单据', shareTavrel: '邀请客户关注' })),
    config.orderShareType !== 'shareTavrel' &&
      row('shareElectronicTicket', '分享销售单（电子小票）', undefined, named({ web: '网页', ...MINI_PROGRAMS })),
    config.orderShareType !== 'shareTavrel' && config.shareElectronicTicket !== 'web' &&
      row('wxaType', '小程序类型', undefined, named({ wxaType: 'Tavrel服务小程序', ...MINI_PROGRAMS })),
  ]

  // prettier-ignore
  const lastPrice = [
    row('defaultLastPrice', '销售单默认上次价格', '开启后，在销售单或销售退货单中，商品价格为客户的上次售价'),
    config.defaultLastPrice && row('lowerToClearLastPrice', '商品价格低于上次价时清空上次价', clearingHint('低于')),
    config.defaultLastPrice && row('higherToClearLastPrice', '商品价格高于上次价时清空上次价', clearingHint('高于')),
  ]

  // prettier-ignore
  const pictures = () => [
    bind(values, 'allowEditGoodImg', '图片剪切'),
    row('pictureQuality', '上传图片质量', undefined, optionsOf(pictureQualityList.list)),
    row('downPictureQuality', '下载图片质量', undefined, optionsOf(downPictureQualityList.list)),
    row('showGoodsImg', '单据、报表商品图片展示', ended('开启后，在完成的单据、报表中展示商品图片')),
  ]

  // These rights decide which store push rows appear. In the retail layout, a user with neither
  // also gets no window for push messages, and so no album row.
  const seesStoreIn = getUserAccResource('storeInOrderView')
  const seesStoreOut = getUserAccResource('storeOutOrderView')
  // A function, since the retail layout builds these rows when its window asks for them and the
  // other layout spreads them straight into a section.
  const storePushes = () => [
    seesStoreIn && pushRow('storeInPush', '入库消息推送', PUSH_HINT),
    seesStoreOut && pushRow('storeOutPush', '出库消息推送', PUSH_HINT),
  ]
  const albumPush = () =>
    push && {
      ...bind(push, 'shopPostReportView', '相册动态报表推送'),
      help: 'HELP_ABLUM_POST_DATA',
    }

  // The hint is a parameter because the two layouts word it differently, as with `keyboard` and
  // `zeroPaid` below.
  const keypad = (hint: string) => bind(values, 'selfKeyBoardOpen', '开启Tavrel键盘', hint)
  const keyboard = (hint: string) => row('defaultKeyBoard', '默认键盘类型', hint, KEYBOARDS)
  const zeroPaid = (hint: string) => row('zeroPaid', '实收\\实付为零', hint)
  const supplierPrice = row(
    'defaultSupplierLastPrice',
    '采购单默认上次价格',
    ended('开启后，在采购单或采购退货单中，商品价格为供应商的上次采购价'),
  )
  // `options` and `set` stand after the spread to replace those of `row`. The plain setter would
  // store the way without the check in `choosePayment`.
  const payment: ValueRow = {
    ...row(
      'defaultPaymentAPP',
      '默认收款方式',
      ended('控制销售单、前台收银、快速收款默认收款方式'),
    ),
    options: optionsOf(DefaultPayments),
    // A row's value may be a string by its type, while the checks are looked up by number.
    set: (way) => choosePayment(Number(way)),
  }

  // prettier-ignore
  if (isRetail) return [
    { title: '本地设置', rows: [keypad('开启后，部分弹框类数字输入框使用Tavrel键盘代替。')] },
    { title: '账号配置', rows: [keyboard(`${KEYBOARD_HINT}。${NOT_ON_IOS}`), supplierPrice] },
    { rows: [
      { label: '销售单分享方式', title: '销售单分享方式', rows: sharing },
      ...lastPrice,
      zeroPaid('开启后，在销售单或销售退货单，采购或采购退货中，默认没有向客户收款或者付款给供应商，适合赊账月结。'),
      payment,
      AppContext.industryConfig.showPacketNumber && row('defaultPackageUsed', '销售/退货单是否使用包装数',
        '开启后，开销售单/销售退货单选择商品数量时，默认以包装数来增减商品数量，关闭则默认不使用包装数。'),
    ] },
    { rows: [
      { label: '图片设置', title: '图片设置', rows: pictures },
      push && (seesStoreIn || seesStoreOut) &&
        { label: '消息推送设置', title: '消息推送', rows: () => [...storePushes(), albumPush()] },
    ] },
  ]

  // prettier-ignore
  return [
    { title: '以下为本地设置，仅对未清空数据的本设备本帐号生效', rows: [keypad('开启后，部分弹框类输入方式会切换成Tavrel键盘方式。')] },
    { title: '以下为个人设置，仅对当前登录帐号生效', rows: sharing() },
    { rows: [
      zeroPaid('开启后，开单页面实收(付)金额将默认为零。'),
      keyboard(device.platform === 'ios' ? `${KEYBOARD_HINT}。注意：${NOT_ON_IOS}` : KEYBOARD_HINT),
      ...lastPrice,
      supplierPrice,
      row('scanOrderSetQuantityPrice', '扫码开单时先设置商品数量及价格',
        '开启后，在销售单、销售退货单中通过扫码添加商品时，商品首次添加到单据时，需要先设置数量及价格。'),
    ] },
    { title: '以下为手机设置，仅对当前手机生效', rows: pictures() },
    { rows: [...(setting('woutOrWinStore') ? storePushes() : []), albumPush(), payment] },
  ]
}
