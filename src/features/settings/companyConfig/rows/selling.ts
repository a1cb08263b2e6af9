/*
 * Makes the rows for orders, shop access, documents, rounding, purchase prices, returns and
 * pictures. Rows that depend on a switch are left out while it is off, but their settings keep
 * their values. Fixed option lists are built once when the module loads, whereas the clients and
 * currencies are built at each call, as they rest on values known only at run time. The import
 * rule and the rounding accuracy pass through `chosenOf`, which alters what is shown and not what
 * is stored.
 */
import { setting } from '@/domain/company/settings'
import { openSaleShowCustomPicture } from '@/features/sales/customPicture'
import { AppContext } from '@/foundation/core/appContext'
import { isSwitchedOn } from '@/foundation/core/commonDataInterface'
import { selectImageScale } from '@/foundation/core/export/pictureScale'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { Option } from '@/foundation/widgets'
import { numbersFrom, options, type Page, rowsOf, type Rows } from './row'

export function orderClientRows({ edited }: Page): Rows {
  const { choice, toggle } = rowsOf(edited)
  // Built inside the function because the name for the unnamed client comes from `AppContext` and
  // has to be read at the time of the call.
  const clients = options(
    ['unnamedClient', AppContext.noClientName],
    ['nullClient', '不选择客户'],
    ['lastClient', '上次开单客户'],
    ['firstClient', '客户列表第一位'],
  )
  return [
    choice('salesDefaultCustomer', '销售单默认客户', clients, {
      note: '在新增销售单时默认选择客户的配置。【注：该配置项不影响零售界面开单和Lumora开单】',
    }),
    toggle('orderAllowAddCustomer', '开单时允许新增客户', {
      note: '开启后，在手机端销售单中输入系统中不存在的客户，保存单据后将自动在客户管理中创建一个新客户。',
    }),
  ]
}

export function shopAccessRows({ edited }: Page): Rows {
  const { toggle } = rowsOf(edited)
  // Only the screenshot and visitor rows depend on this switch; the others are offered either way.
  const isGuarded = edited.accessControlViewShopOrAlbum
  return [
    toggle('memberOrdersSelectClientBelongSaler', 'Brindle订单关联归属销售员', {
      tip: '设置启用后，新的Brindle订单会自动将订单的销售员选择为客户所归属的销售员。',
    }),
    toggle('accessControlViewShopOrAlbum', '访问需授权', {
      tip: '开启【访问需授权】指客户访问商城/商品相册需要申请授权，允许后才可访问。',
    }),
    isGuarded &&
      toggle('screenshotControlViewShopOrAlbum', '截图后限制访问', {
        tip: '开启【截图后限制访问】指在开启【访问需授权】的情况下，系统检测到客户在Brindle中截图后，将自动取消客户的访问权限，需要重新申请访问授权。',
      }),
    isGuarded &&
      toggle('visitorControlViewShopOrAlbum', '游客允许访问', {
        tip: '开启【游客允许访问】指在开启【访问需授权】的情况下，允许未登录客户访问Brindle，可与【游客允许查看商品价格】一同控制是否允许游客查看商品价格。',
      }),
    toggle('newClientViewShopOrAlbum', '新客户允许访问', {
      tip: '开启【新客户允许访问】指在开启【访问需授权】的情况下，新注册的客户默认允许访问商城/商品相册，不需要审核。',
    }),
    toggle('accessControlViewShopPrice', '游客允许查看商品价格', {
      tip: '开启【游客允许查看商品价格】指未登录的客户默认允许查看商城中商品的价格。',
    }),
  ]
}

const PASSED_PRICES = options<string>(
  ['truePrice', '折后价'],
  ['price', '单价'],
  ['none', '不同步价格'],
)
const MATCHES = options<string>(['matchGoodsSn', '按货号匹配'], ['matchBarCode', '按条码匹配'])
const TICKET_ACCESS = options<number>([0, '无需登录'], [1, '需验证手机号'])

/** The last option stands for every text that is not one of the others. */
function chosenOf(stored: string, choices: readonly Option<string>[]) {
  // `?.` covers an empty list, for which there is no last option.
  const last = choices[choices.length - 1]?.value
  // With yuan, jiao and fen as choices, jiao stays jiao and cent becomes fen. An empty text is
  // returned as it is, so a setting that was never filled in does not pass for a choice.
  return stored && !choices.some(({ value }) => value === stored) ? last : stored
}

function currencies(current: string) {
  // Without a published list the current symbol is the only option.
  const published = ServerConfig.commonConfig.currencySymbolOptions ?? []
  // The values become text because they are compared strictly with `current`, which is text; a
  // number would never match.
  const listed = published.map(({ value, title }) => ({ value: String(value), text: title }))
  // A symbol in use that is not published gets an option of its own, or the row would have no
  // option for its present value. With $ in use and ¥ and € published, the list is $, ¥, €.
  const own = listed.some(({ value }) => value === current)
    ? []
    : [{ value: current, text: current }]
  return [...own, ...listed]
}

export function tradeRows({ edited }: Page): Rows {
  const { bind, choice } = rowsOf(edited)
  // The import rule is spread first and its `value` set after it, so the mapped value wins. `set`
  // still comes from `choice`: the stored text remains until the user picks an option.
  return [
    choice('upDownStreamPrice', '下游同步价格规则', PASSED_PRICES, {
      helpKey: 'HELP_DOWNSTREAM_PRICE',
    }),
    {
      ...choice('scanImportRule', '上下游导入匹配规则', MATCHES, {
        helpKey: 'HELP_SCAN_IMPORT_GOODS',
      }),
      value: chosenOf(edited.scanImportRule, MATCHES),
    },
    choice('wholesaleOrdersElectronicTicketViewAuth', '单据二维码查看规则', TICKET_ACCESS, {
      tip: '设置打印单据内的电子小票二维码在客户扫码时是否需要登录验证手机号。',
    }),
    choice('currencySymbol', '货币符号', currencies(edited.currencySymbol)),
    {
      kind: 'fastPayment',
      label: '快速收银',
      note: '开启后，若扫码枪或PDA在销售单页面扫描识别到付款码时，将直接完成本单收款结算（不支持月结场景）；',
      ...bind('fastPayment'),
    },
  ]
}

export function orderHelpRows({ edited }: Page): Rows {
  const { toggle } = rowsOf(edited)
  return [
    toggle('showDebtAfterSelectingSupplier', '采购单选中供应商后显示欠款', {
      note: '开采购单选中供应商后，若有欠供应商款，则会在供应商名下方显示欠款金额，开单完成后不显示。',
    }),
    toggle('activityAssistant', '活动助手', {
      note: '开启后，销售单详情页面可以展示活动助手面板，可以在开单环节快速完成充值、发放会员卡等销售动作，沉淀客户',
    }),
  ]
}

const WIPE_RULES = options<string>(
  ['downWipeZero', '向下抹零'],
  ['upWipeZero', '向上抹零'],
  ['rounding', '四舍五入'],
)
const ACCURACIES = options<string>(['yuan', '元'], ['jiao', '角'], ['fen', '分'])

/**
 * The keys are also the beginnings of the setting names that `wipeZeroRows` puts together, so
 * renaming one breaks the link to its settings.
 */
const WIPE_ZERO = {
  sale: {
    label: '销售自动抹零',
    note: '设置启用后，开销售单、销售退货单的时候，会按照抹零规则自动录入抹零值',
  },
  purchase: {
    label: '采购自动抹零',
    note: '设置启用后，开采购单、采购退货单的时候，会按照抹零规则自动录入抹零值',
  },
}

/**
 * Asks for `edited` alone, so it can be called without the accounts and the credit rule. One
 * function serves both sides, as their settings differ only in the beginning of the name.
 */
export function wipeZeroRows({ edited }: Pick<Page, 'edited'>, side: keyof typeof WIPE_ZERO): Rows {
  const { choice, toggle } = rowsOf(edited)
  const { label, note } = WIPE_ZERO[side]
  // For `sale` this reads `saleAutoWipeZeroEnable`, for `purchase` `purchaseAutoWipeZeroEnable`.
  const isOn = edited[`${side}AutoWipeZeroEnable`]
  return [
    toggle(`${side}AutoWipeZeroEnable`, label, { note }),
    isOn && choice(`${side}AutoWipeZeroRule`, '抹零规则', WIPE_RULES),
    isOn && {
      ...choice(`${side}AutoWipeZeroAccuracy`, '精确度', ACCURACIES),
      value: chosenOf(edited[`${side}AutoWipeZeroAccuracy`], ACCURACIES),
    },
  ]
}

export function purchasePriceRows({ edited }: Page): Rows {
  const { toggle } = rowsOf(edited)
  return [
    toggle('synGoodsPurchasePrice', '采购单价同步至商品采购价', {
      note: '开启后,采购时,如果采购单中的商品单价和商品信息中的采购价不同,采购单中的商品单价可自动成为商品信息中的采购价,以保证商品信息中的采购价是最新的价格。',
    }),
    toggle('goodsListShowPurchasePriceByHomeSearch', '首页搜索商品显示采购价', {
      note: '开启后，在首页搜索商品时如果帐号有查看商品采购价权限，则可展示商品采购价。',
    }),
    toggle('goodsListShowPurchasePrice', '商品列表显示采购价', {
      note: '开启后，在商品列表中如果帐号有查看商品采购价权限，则可展示商品采购价。',
    }),
  ]
}

/**
 * Runs from 1 to 89 days with both ends included; there is no option for 0.
 */
const RETURN_DAYS = numbersFrom(1, 89, '天')

/**
 * The number of days is offered only while the warning about excess returns is on, as it sets the
 * period that the warning counts.
 */
export function returnRows({ edited }: Page): Rows {
  const { choice, toggle } = rowsOf(edited)
  return [
    toggle('overReturnTipAvailable', '超退提示', {
      tip: '设置启用后，商品退货数大于退货有效期内实际销售数将弹出提示',
    }),
    edited.overReturnTipAvailable && choice('returnGoodValidDay', '退货有效期(天)', RETURN_DAYS),
    toggle('saleSelectClientBelongSaler', '开单关联归属销售员', {
      tip: '设置启用后，开销售单、退货单选择客户的时候会自动将开单的销售员选择为客户所归属的销售员。',
    }),
  ]
}

export function orderRuleRows({ edited }: Page): Rows {
  const { toggle } = rowsOf(edited)
  return [
    toggle('autoRefreshDateSwitch', '编辑草稿单时业务日期刷新为当前日期', {
      note: '启用后，编辑草稿单时业务日期将自动刷新为当前日期，若提交单据时系统检测到业务日期与当前日期不一致，则会弹窗提示。涉及单据：销售单、销售退货单、采购单、采购退货单、库存调拨单、组装拆卸单',
    }),
    toggle('openGiftConfig', '开单标记赠品', {
      note: '启用后，销售开单时可将商品标记为赠品，标记为赠品的商品价格自动为0且不可编辑，同时不参与最低销售价的开单校验',
    }),
    toggle('unitConversionEnabled', '库存数量单位换算', {
      note: '启用后，在销售单中多单位商品的库存数量，将统一换算为辅单位；否则仍显示为所选单位对应的库存。',
    }),
    toggle('futureDateOrdersEnabled', '未来日期开单', {
      note: '启用后，销售单开单时，可选择未来30天内的日期。',
    }),
  ]
}

/**
 * Renames `val` to `value`, the form in which choice rows take their options.
 */
const SCALES = selectImageScale.List.map(({ val, text }) => ({ value: val, text }))

export function pictureRows({ edited }: Page): Rows {
  // The resolution settings sit in a nested object, which the makers of `rowsOf` cannot reach, as
  // they bind top-level keys only. These two rows are therefore written out and change the object
  // in place.
  const { scaleImage } = edited
  // With no resolution stored, the first of `SCALES` is shown, and nothing is written until the
  // user picks one. `String` makes a stored number comparable with text options.
  return [
    {
      kind: 'startPicture',
      label: '自定义启动页',
      note: '限JPG、PNG格式，4M以内，适应竖屏为宜',
      ...rowsOf(edited).bind('startPageImg'),
    },
    {
      kind: 'switch',
      label: '导出图片分辨率提示',
      note: '启用后，在导出报价单、销售单时，若模版中有商品图片，则每次导出时都会提示选择模板中商品图片的分辨率，以提升导出效率。若不启用，则每次导出时均会按照默认图片分辨率导出。',
      value: isSwitchedOn(scaleImage.enable),
      // Stored as a number: on becomes 1, off becomes 0.
      set: (isOn) => (scaleImage.enable = Number(isOn)),
    },
    {
      kind: 'choice',
      label: '默认图片分辨率',
      options: SCALES,
      value: String(scaleImage.isSelectScale ?? SCALES[0]?.value),
      set: (scale) => (scaleImage.isSelectScale = scale),
    },
  ]
}

export function customPictureRows({ edited }: Page): Rows {
  // This setting decides whether the feature is offered at all and is not the one that the switch
  // below edits. An empty text or '0' removes both rows.
  if (['', '0'].includes(setting('isSaleShowCustomPictureEnable'))) return []
  const { toggle } = rowsOf(edited)
  // The link needs the registrant flag but not the switch, so pictures can be set up before they
  // are displayed. `Boolean` turns a missing flag into false, which the groups filter out.
  return [
    toggle('saleShowCustomPictureEnable', '销售页面展示自定义图片', {
      note: '设置启用后，在销售开单页面、销售历史页面、销售单详情页面会展示上传的图片入口，可用于收款码展示、活动通知等场景。',
    }),
    Boolean(AppContext.mainUserInfo?.registrantFlag) && {
      kind: 'link',
      label: '自定义图片',
      text: '去设置>>',
      open: () => openSaleShowCustomPicture({}),
    },
  ]
}
