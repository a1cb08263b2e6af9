import { setting } from '@/domain/company/settings'
import { DATE, dateFormat } from '@/foundation/core/time/dates'
import { sum, toNumber } from '@/foundation/core/numbers/exact'
import { showAlert, showChoice, showConfirm, withSpinner } from '@/foundation/platform'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import { checkGoodsQuantityLimit, describeLimitReport } from '@/domain/lines/rules/limits'
import { isFreeGift } from '@/domain/lines/rules/lines'
import { isLessLimitPrice } from '@/domain/lines/rules/prices'
import { salePriceLimit } from '../linePolicy'
import { LIMIT_PRICE_FIELDS } from '../rules/pricing'
import { validateOrderEdit } from '../api'
import { checkBasicIsEmpty, passesDebtLimit } from '../rules/saveChecks'
import {
  goodsShortOfStock,
  linesShortOfBatch,
  linesShortOfSerialNos,
  linesWithoutBatch,
} from '../rules/stockCheck'
import { saleSettings } from '../settings'
import { companyDebtLimit } from '@/features/clients/debtLimit'
import { getClientStanding } from './clientFacts'
import type { OrderParts } from './useOrderParts'

/** Tells the user what it has found, and answers whether the save goes on. */
type Check = (order: OrderParts, isSale: boolean) => Promise<boolean>

const REFUSES_OVERDUE_CLIENTS = 2
const CANCEL = 1

async function passesWithout(objection: string | false | undefined): Promise<boolean> {
  if (objection) await showAlert(objection)
  return !objection
}

const goOnButtons = (isSale: boolean) => ['取消', isSale ? '继续出售' : '继续保存'] as const

const checkOrderEdit: Check = async ({ sold }) =>
  !sold || passesWithout((await withSpinner(validateOrderEdit(sold.ordersSn))).message)

const checkInputLimits: Check = ({ store }) =>
  passesWithout(
    describeLimitReport(checkGoodsQuantityLimit(store.lines, store.policy), store.policy),
  )

const checkBasics: Check = ({ store, header, client, amounts, paying }) =>
  passesWithout(
    checkBasicIsEmpty({
      depotId: header.depotId,
      lineCount: store.sums.lineCount,
      clientName: client.saleClient.value.text,
      clientBanlance: client.facts.value.banlance,
      payments: paying.payments.value,
      totalInvoiceAmount: amounts.totalInvoiceAmount.value,
    }) ?? paying.checkEditLimit(paying.totalAlreadyPaid.value),
  )

const checkClientCreditPeriodAlert = (clientName: string) =>
  passesWithout(`客户“${clientName}”存在逾期欠款单据，禁止新开单！`)

const checkClientCreditPeriodConfirm = (clientName: string) =>
  showConfirm(`客户“${clientName}”存在逾期欠款单据，是否继续开单？`, {
    buttons: ['取消', '继续开单'],
  })

const checkCreditPeriod = (clientName: string) =>
  setting('overdueOpenOrderType') === REFUSES_OVERDUE_CLIENTS
    ? checkClientCreditPeriodAlert(clientName)
    : checkClientCreditPeriodConfirm(clientName)

const checkClientDebtLimitConfirm = () =>
  showConfirm('出售本单将导致客户欠款超信用额，请确认继续开单。')

const checkCredit: Check = async ({ client, paying, sold }, isSale) => {
  if (!isSale) return true
  const { val, text } = client.saleClient.value
  const { banlance, record } = await withSpinner(getClientStanding(val))
  const owedAlready = sold?.clientId === val ? sold.receiptRemain : 0
  const added = toNumber(sum([paying.unpaid.value, -owedAlready]))
  const limit = record?.clientDebtLimit ?? companyDebtLimit()
  const keepsLimit =
    !passesDebtLimit({ banlance, added, limit }) || (await checkClientDebtLimitConfirm())
  const isOverdue = setting('creditPeriodEnabled') && record?.clientOverdueStatus
  return keepsLimit && (!isOverdue || sold !== undefined || checkCreditPeriod(text || 'XXXX'))
}

const checkLowestPrice: Check = async ({ store, log }, isSale) => {
  const tooCheap = store.lines.find((line) => isLessLimitPrice(line, store))
  if (!isSale || !tooCheap) return true
  const salePriceLimitType = salePriceLimit().type
  const newPriceType = salePriceLimitType && LIMIT_PRICE_FIELDS[salePriceLimitType]
  log('出售最低限价', {
    salePriceLimitMode: setting('salesLimitPricingMode'),
    salePriceLimitType,
    goodsSn: tooCheap.goodsSn,
    newPriceType,
    limitPrice: store.pricing?.floorOf?.(tooCheap),
  })
  return showConfirm(`【${tooCheap.name}】的折后价低于最低限价，是否继续?`, {
    buttons: goOnButtons(isSale),
  })
}

const checkSaleZeroPriceTip: Check = async ({ store }, isSale) => {
  if (!isSale || !setting('salePriceZeroTip')) return true
  if (store.lines.every((line) => line.truePrice > 0 || isFreeGift(line, store.policy))) return true
  return showConfirm('存在折后价为0商品，已对价格标红，请核对价格', {
    buttons: ['核对', '直接提交'],
  })
}

const confirmCompareDatesByParts: Check = async ({ header }) => {
  const businessDay = dateFormat(header.businessTime, DATE)
  const today = dateFormat(Date.now(), DATE)
  if (businessDay === today) return true
  return showConfirm(`业务日期${businessDay}与设备当前日期${today}不符，是否继续？`, {
    buttons: ['取消', '继续'],
  })
}

const checkGoodsBatch: Check = async ({ store }, isSale) => {
  if (!isSale || !setting('goodsBatchEnable')) return true
  const [without] = linesWithoutBatch(store.lines)
  if (without) return passesWithout(`【${without.name}】开启了批次功能,请选择对应批次信息`)
  const [short] = linesShortOfBatch(store.lines)
  return passesWithout(short && `【${short.name}】商品批次库存不足,请采购后销售`)
}

// Unlike the other questions, this one lets the save go on when it is merely closed.
const checkGoodsSerialQuantity: Check = async ({ store }, isSale) =>
  linesShortOfSerialNos(store.lines).length === 0 ||
  (await showChoice('商品选中的序列号数量小于商品的数量，是否继续?', goOnButtons(isSale))) !==
    CANCEL

const checkGoodsStore: Check = async ({ store, header, opening }, isSale) => {
  const { isCurrentNumber, allowsNegativeStock } = saleSettings()
  const goodsSns = store.entries.map(({ goodsSn }) => goodsSn)
  const counts = await withSpinner(getGoodsListStoredCount(header.depotId ?? 0, goodsSns))
  const rows = goodsSns.map((goodsSn) => ({
    goodsSn,
    number: 0,
    availableNumber: 0,
    ...counts.get(goodsSn),
  }))
  store.refreshStock(rows)

  const stock = new Map(
    rows.map((row) => [row.goodsSn, isCurrentNumber ? row.number : row.availableNumber]),
  )
  if (goodsShortOfStock(store.lines, stock, opening.held).length === 0) return true
  if (isSale && !allowsNegativeStock) {
    return passesWithout('有商品库存不足，如需继续出售，请在“系统配置”中启用负库存出售。')
  }
  return showConfirm('商品库存不足，是否继续?', { buttons: goOnButtons(isSale) })
}

const CHECKS = [
  checkOrderEdit,
  checkInputLimits,
  checkCredit,
  checkLowestPrice,
  checkSaleZeroPriceTip,
  confirmCompareDatesByParts,
  checkBasics,
  checkGoodsBatch,
  checkGoodsSerialQuantity,
  checkGoodsStore,
]

export async function passesChecks(order: OrderParts, isSale: boolean): Promise<boolean> {
  for (const check of CHECKS) {
    if (!(await check(order, isSale))) return false
  }
  return true
}
