/*
 * Makes the rows for credit, prices, payment accounts, decimal places, online payment and
 * write-offs. Where a stored value may match none of the options, the row is bound to its setting
 * and the shown value is then overridden, which leaves `edited` alone until the user picks. Links
 * open choosers or pages. A chosen account goes into `edited`, while the general credit period
 * stays with `generalRule`, which the controller saves in a separate step.
 */
import { pickAccountItem } from '@/domain/accounts/pickers'
import { getUserAccResource } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showAlert } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { chooseOption } from '@/foundation/widgets'
import { showScanPayQRCode } from '@/domain/documents/online/receiptCode/showReceiptCode'
import { existDebtWholesaleOrder } from '../api'
import { numbersFrom, options, type Page, rowsOf, type Rows } from './row'

const DEBT_LIMITS = options([0, '不限制'], [1, '超额时提醒'])
const OVERDUE_ANSWERS = options([1, '提醒后可继续开单'], [2, '禁止开单'])

export function creditRows({ edited, generalRule }: Page): Rows {
  const { bind, number, toggle } = rowsOf(edited)
  // Reading the summary here makes it a dependency of the computed groups, so a newly chosen
  // period shows at once.
  const summary = generalRule.summary.value
  const rules =
    '启用后，给客户开单后，系统会根据单据业务日期和客户账期，计算单据对账日期和结算日期，并提供报表查询到期和逾期的欠款单据。此处是针对所有客户统一设置账期，如需对某个客户单独设置，可在客户详情中单独设置。修改已设置的通用账期，仅对修改后产生的单据生效，历史欠款单据不受影响。'
  // In the choice rows `value` must follow the spread of `bind`, since the later key wins. A
  // missing debt setting then shows as 0 and any non-zero number as 1; for overdue orders 2 shows
  // as 2 and all else as 1. `Boolean` around the debt condition turns a 0 into false, the only
  // value that is filtered from the rows.
  return [
    {
      kind: 'choice',
      label: '客户欠款额度限制',
      options: DEBT_LIMITS,
      ...bind('clientDebtLimitConfig'),
      value: edited.clientDebtLimitConfig ? 1 : 0,
    },
    Boolean(edited.clientDebtLimitConfig) &&
      number('clientDebtLimit', '欠款额度上限', {
        placeholder: '默认不限制客户欠款额度',
        note: '启用后，当客户欠款达到所设额度上限时，开单时系统将自动提醒。此处是针对所有客户统一设置欠款额度，如需对某个客户单独调整额度，可在客户详情中单独设置。',
      }),
    toggle('creditPeriodEnabled', '客户账期管理'),
    edited.creditPeriodEnabled && {
      kind: 'link',
      label: '通用账期',
      text: summary ? '更改通用账期' : '去设置',
      note: summary ? `当前：${summary}。${rules}` : rules,
      open: generalRule.edit,
    },
    edited.creditPeriodEnabled && {
      kind: 'choice',
      label: '逾期后开单提醒',
      options: OVERDUE_ANSWERS,
      note: '启用后，当客户存在逾期欠款单据时，开单时系统将自动提醒。',
      ...bind('overdueOpenOrderType'),
      value: edited.overdueOpenOrderType === 2 ? 2 : 1,
    },
  ]
}

const PRICE_LIMITS = options([0, '不限制'], [1, '低于限价时提醒'])
const LIMIT_PRICES = options(
  ['lowestTradePrice', '最低售价'],
  ['tradePrice', '销售价'],
  ['enabledClientItemPrice', '客户分类价'],
  ['factoryPrice', '采购价'],
  ['lastFactoryPrice', '最近采购价'],
)
const DISCOUNT_WAYS = options([1, '根据单价计算折扣'], [2, '根据折扣计算单价'])

export function priceRows({ edited }: Page): Rows {
  const { bind, choice, toggle } = rowsOf(edited)
  // Made a real boolean for two uses: as a row condition it must be exactly false to be filtered
  // out, and `Number` turns it into the option value 0 or 1.
  const isLimited = Boolean(edited.salesLimitPricingMode)
  // Stands below the rule row while there is no limit, and moves to the price type row once there
  // is one, so it is not shown twice.
  const note = '启用后，当销售价低于所选类型价格时，系统将自动提醒。'
  return [
    {
      kind: 'choice',
      label: '销售限价规则',
      options: PRICE_LIMITS,
      note: isLimited ? undefined : note,
      value: Number(isLimited),
      // No limit is kept as undefined rather than 0: choosing 0 gives `0 || undefined`, while
      // choosing 1 stores 1.
      set: (mode) => (edited.salesLimitPricingMode = Number(mode) || undefined),
    },
    isLimited && choice('salesLimitPricingType', '选择价格类型', LIMIT_PRICES, { note }),
    toggle('salePriceZeroTip', '售价为0时进行提醒', {
      note: '启用后，销售单、销售退货单开单，当商品折后价为0时，系统将给与提醒。',
    }),
    {
      kind: 'choice',
      label: '修改商品折后价/折后金额的计算逻辑',
      options: DISCOUNT_WAYS,
      note: '开启后，销售单、销售退货单中修改商品折后价、折后金额时，会根据所选计算逻辑重新计算商品折扣/单价。若选择为“根据折扣计算单价”， 需要同时有权限“销售-销售单-修改价格-修改单价”，否则不支持修改。',
      ...bind('discountCalcType'),
      value: edited.discountCalcType === 1 ? 1 : 2,
    },
    toggle('saleOrderShowPurchasePrice', '销售开单显示商品采购价', {
      note: '启用后，销售单开单时，在价格选项中可查看商品采购价；如需设置部分员工不可查看，可在员工角色权限中取消权限“商品-商品管理-查看-采购价”。',
    }),
    toggle('saleOrderShowLastPurchasePrice', '销售开单显示最近采购价', {
      note: '启用后，销售单开单时，在价格选项中可查看商品最近一次采购价；如需设置部分员工不可查看，可在员工角色权限中取消权限“采购-采购单-查看-采购相关价格”。',
    }),
  ]
}

export function onlineAccountRows({ edited, accounts, accountItems }: Page): Rows {
  // These ids are the ones present when the rows were built. They mark the current choice in the
  // choosers and are written back when nothing is chosen.
  const { onlineReceiptDefaultAccount: accountId, onlineReceiptDefaultAccountItem: itemId } = edited
  async function chooseAccount() {
    const offered = accounts.map(({ id, name }) => ({ value: id, text: name }))
    // Without an answer `accountId` is assigned again, which changes nothing.
    edited.onlineReceiptDefaultAccount =
      (await chooseOption('结算账户', offered, accountId))?.value ?? accountId
  }
  async function chooseItem() {
    // The picker is given no list, only the selected id. The `accountItems` of the page serve to
    // find the name for the row.
    edited.onlineReceiptDefaultAccountItem =
      (await pickAccountItem({ selectedId: itemId }))?.id ?? itemId
  }
  // An id that is not in its list, or a list still loading, leaves `text` undefined, which is
  // where the placeholder comes in.
  return [
    {
      kind: 'link',
      label: '结算账户',
      placeholder: '请选择结算账户',
      text: accounts.find(({ id }) => id === accountId)?.name,
      open: chooseAccount,
    },
    {
      kind: 'link',
      label: '账目类型',
      placeholder: '请选择账目类型',
      text: accountItems.find(({ id }) => id === itemId)?.name,
      note: '客户在微信分享的对账单或者通过一键核销付款时，流水记录到此结算账户及账目类型。不选择则默认记录到排序最靠前的结算账户和账目类型',
      open: chooseItem,
    },
  ]
}

/**
 * Both ends are included: five options, from 0位 to 4位.
 */
const PLACES = numbersFrom(0, 4, '位')

export function precisionRows({ edited }: Page): Rows {
  const { choice } = rowsOf(edited)
  return [
    choice('pricePrecision', '价格小数位', PLACES, {
      note: '价格小数位数修改后需要重新登录才能生效；小数位数由多位（如4位）切换至少位（如3位）时，所有价格相关数据展示均受影响，请慎重切换。',
    }),
    choice('quantityPrecision', '数量小数位', PLACES, {
      note: '数量小数位数修改后需要重新登录才能生效；小数位数由多位（如4位）切换至少位（如3位）时，库存数据、报表统计数据、数量输入小数位限制等将会受到影响。',
    }),
  ]
}

export function onlinePaymentRows({ edited }: Page): Rows {
  const { toggle } = rowsOf(edited)
  // Governs the two links only; the switch is offered without this right.
  const mayEdit = getUserAccResource('systemConfigEdit')
  return [
    toggle('electronicTicketSupportsOnlinePayment', '电子小票支持在线支付', {
      note: '支持销售单电子小票分享或纸质小票二维码扫码后在线支付。付款记录的结算账户和账目类型记录与对应单据相同',
    }),
    mayEdit && {
      kind: 'link',
      label: '收款信息推送设置',
      open: () => openLink(`${ServerConfig.officialWebsite}/help/receipt-push.html`, true),
    },
    mayEdit && {
      kind: 'link',
      label: '点击查看收款二维码',
      open: () => showScanPayQRCode('settingSysParam-viewPayCode'),
    },
  ]
}

/**
 * Runs after `toggle` has written the new value, and only informs. Switching on explains the
 * feature, while switching off first asks whether partly written-off documents exist.
 */
async function explainWriteOff(isOn: boolean) {
  if (isOn)
    await showAlert('核销功能用于客户对账中，开启后可将收款单的金额填补至欠款单据中，将欠款抹平')
  else if (await existDebtWholesaleOrder()) {
    // Shown only if such documents exist; otherwise switching off is silent.
    await showAlert(
      '当前系统存在部分核销的单据，此时关闭核销功能将会导致财务数据错误，请将部分核销的单据完全核销后，再停用核销功能。',
      { title: '停用核销' },
    )
  }
}

export const writeOffRows = ({ edited }: Page): Rows => [
  rowsOf(edited).toggle('receiptWholesaleAvailable', '核销功能', {
    helpKey: 'HELP_RECEIPT_DETAIL',
    after: explainWriteOff,
  }),
]
