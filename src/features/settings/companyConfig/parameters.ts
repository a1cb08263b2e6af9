import { settingType, type SettingKey, type Settings } from '@/domain/company/settings'
import { CreditPeriodMode } from '@/features/clients/rules/creditPeriod'
import type { CreditPeriodRule } from '@/features/clients/types'
import { RETAIL } from '@/foundation/core/appContext'
import { companySettingsOf } from '@/foundation/core/commonDataInterface/companySettings'
import { BatchSnGeneratorEnable } from '@/foundation/core/constants/batchSnGenerator'
import type { ConfigItem } from '@/foundation/core/serverConfig'

/** What the page edits, and so all that its save writes. */
// prettier-ignore
const KEYS = [
  'salesDefaultCustomer', 'orderAllowAddCustomer', 'memberOrdersSelectClientBelongSaler',
  'accessControlViewShopOrAlbum', 'screenshotControlViewShopOrAlbum',
  'visitorControlViewShopOrAlbum', 'newClientViewShopOrAlbum', 'accessControlViewShopPrice',
  'upDownStreamPrice', 'scanImportRule', 'wholesaleOrdersElectronicTicketViewAuth',
  'currencySymbol', 'fastPayment', 'warnNumberTop', 'warnNumberLow',
  'showDebtAfterSelectingSupplier', 'activityAssistant', 'saleNegativeStore',
  'goodsSngennerator.enable', 'goodsSngennerator.prefix', 'goodsSngennerator.length',
  'allowSameSpuBarcode', 'allowSameSkuBarcode',
  'saleAutoWipeZeroEnable', 'saleAutoWipeZeroRule', 'saleAutoWipeZeroAccuracy',
  'purchaseAutoWipeZeroEnable', 'purchaseAutoWipeZeroRule', 'purchaseAutoWipeZeroAccuracy',
  'synGoodsPurchasePrice', 'goodsListShowPurchasePriceByHomeSearch', 'goodsListShowPurchasePrice',
  'skuEnable', 'woutOrWinStore', 'storedNumberJudgeWay', 'showStoreOutPrice', 'otherCostAvailable',
  'overReturnTipAvailable', 'returnGoodValidDay', 'saleSelectClientBelongSaler',
  'electronicWeigher', 'goodsCostAlgorithm', 'storeTransferOrderPrice',
  'clientDebtLimitConfig', 'clientDebtLimit', 'creditPeriodEnabled', 'overdueOpenOrderType',
  'salesLimitPricingMode', 'salesLimitPricingType', 'salePriceZeroTip', 'discountCalcType',
  'saleOrderShowPurchasePrice', 'saleOrderShowLastPurchasePrice',
  'onlineReceiptDefaultAccount', 'onlineReceiptDefaultAccountItem',
  'pricePrecision', 'quantityPrecision', 'electronicTicketSupportsOnlinePayment',
  'autoRefreshDateSwitch', 'openGiftConfig', 'unitConversionEnabled', 'futureDateOrdersEnabled',
  'startPageImg', 'scaleImage', 'snlistEnable', 'goodsBatchEnable', 'batchSnGenerator',
  'defaultEarliestBatchForOrder', 'receiptWholesaleAvailable', 'saleShowCustomPictureEnable',
] as const satisfies SettingKey[]

export type Parameters = Pick<Settings, (typeof KEYS)[number]>

export function toParameters(entries: ConfigItem[], industryAttribute?: number | null): Parameters {
  const stored: Record<string, unknown> = {
    // Until the company decides, only retailers have the assistant, whichever screen they sell on.
    activityAssistant: Number(industryAttribute === RETAIL),
    ...companySettingsOf(entries),
  }
  const values = KEYS.map((key) => [key, settingType(key).read(stored[key])])
  return Object.fromEntries(values) as Parameters
}

/** One is checked against the other. */
export const TOGETHER: (keyof Parameters)[][] = [
  ['warnNumberLow', 'warnNumberTop'],
  ['goodsSngennerator.enable', 'goodsSngennerator.prefix', 'goodsSngennerator.length'],
]

/** What is no other than it was goes back as it is `stored`, even a value that this version does not know. */
export function toEntries(
  edited: Parameters,
  before: Parameters,
  stored: ConfigItem[],
): ConfigItem[] {
  return KEYS.flatMap((configKey) => {
    const { write } = settingType(configKey)
    const text = write(edited[configKey])
    const isKept = text === write(before[configKey])
    const entry = stored.find((candidate) => candidate.configKey === configKey)
    const kept = isKept ? entry?.configValue : undefined
    // It follows the company's trade until she decides. Saving something else decides nothing.
    if (configKey === 'activityAssistant' && isKept && kept == null) return []
    return { configKey, configValue: kept ?? text }
  })
}

export const isLettersAndDigits = (text: string) => /^[A-Za-z\d]*$/.test(text)

export const MOST_WARNED_STOCK = 100_000
export const LONGEST_GOODS_SN = 128
export const LONGEST_BATCH_SN = 20

/**
 * The first thing that is wrong with the stock warning or the goods numbers. What the industry does not
 * show cannot be put right, and so keeps nobody from saving.
 */
export function findGoodsFault(edited: Parameters, showsGoodsSn: boolean): string | undefined {
  const { warnNumberLow: low, warnNumberTop: top } = edited
  if (low != null && low < 0) return '库存预警下限不能小于0！'
  if (top != null && top > MOST_WARNED_STOCK) return '库存预警上限不能大于100000！'
  if (low != null && top != null && low >= top) return '库存预警上限必须大于下限！'
  if (!showsGoodsSn || !edited['goodsSngennerator.enable']) return undefined
  if (!isLettersAndDigits(edited['goodsSngennerator.prefix'])) return '前缀必须由字母或数字组成！'
  const length = edited['goodsSngennerator.length']
  const isSound = /^[1-9]\d*$/.test(length) && Number(length) <= LONGEST_GOODS_SN
  return isSound ? undefined : '数字长度必须是小于等于128的正整数！'
}

type BatchFormat = Parameters['batchSnGenerator']

export const isCustomFormat = ({ enable }: BatchFormat) =>
  Number(enable) === BatchSnGeneratorEnable.customFormat.label

/** The format is checked also while batches are off, as it is stored all the same. */
export function findBatchFault(format: BatchFormat): string | undefined {
  if (!isCustomFormat(format)) return undefined
  if (!isLettersAndDigits(format.prefix ?? '')) return '前缀输入内容只能为字母或数字'
  if (String(format.length ?? '') === '') return '请输入前缀长度'
  if (Number(format.length) === 0) return '前缀长度不能为0'
  return Number(format.length) > LONGEST_BATCH_SN ? '前缀长度上限为20' : undefined
}

export function sampleBatchSn({ prefix, length }: BatchFormat): string {
  const digits = (length ?? 0) - (prefix?.length ?? 0)
  return (prefix ?? '') + (digits > 0 ? '1'.padStart(digits, '0') : '')
}

/** With only the members that its mode uses. Switching credit periods off ends the rule. */
export function toGeneralRule(rule: Partial<CreditPeriodRule>, isEnabled: boolean) {
  const { fixedDays, monthly, off } = CreditPeriodMode
  const creditPeriodMode = isEnabled ? Number(rule.creditPeriodMode) : off
  if (creditPeriodMode === fixedDays) {
    return { creditPeriodMode, creditPeriodDays: Number(rule.creditPeriodDays), clientId: 0 }
  }
  if (creditPeriodMode !== monthly) return { creditPeriodMode: off, clientId: 0 }
  return {
    creditPeriodMode,
    creditPeriodStartDay: Number(rule.creditPeriodStartDay),
    creditPeriodMonths: Number(rule.creditPeriodMonths),
    creditSettlementMonthType: Number(rule.creditSettlementMonthType),
    creditSettlementDay: Number(rule.creditSettlementDay),
    clientId: 0,
  }
}

/** A reply that lacks the switch has not changed it; a company that never stored it had it off. */
export function hasStoreOutChanged(before: ConfigItem[], after: ConfigItem[]): boolean {
  const [was, is] = [before, after].map((list) =>
    list.find(({ configKey }) => configKey === 'woutOrWinStore'),
  )
  if (!is) return false
  return was ? String(was.configValue) !== String(is.configValue) : Number(is.configValue) === 1
}
