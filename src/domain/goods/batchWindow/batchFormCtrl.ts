import { setting } from '@/domain/company/settings'
import { computed, reactive, ref, shallowRef } from 'vue'
import { BatchSnGeneratorEnable } from '@/foundation/core/constants/batchSnGenerator'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { dateFormat } from '@/foundation/core/time/dates'
import { batchQueryGoodsBatch, generatorOneBatchSn, queryGoodsBatch } from '../api/batches'
import { type BatchDate, datesFrom, toLineBatch } from '../rules/stock/batches'
import type { BatchPlace, GoodsBatch, LineBatch } from '../types/batches'

/** Goods that are bought or returned may bring a batch that nobody knows yet. */
export interface IncomingGoods {
  kind: 'purchase' | 'return'
  /** In hours. */
  shelfLife?: number
  shelfLifeType?: number
}

export interface BatchFormOptions {
  goodsSn: string
  place: BatchPlace
  incoming: IncomingGoods
  batch?: LineBatch
}

const { productionDate, customFormat } = BatchSnGeneratorEnable

export function useBatchForm({ goodsSn, place, incoming, batch }: BatchFormOptions) {
  const generator = Number(setting('batchSnGenerator').enable)
  const form = reactive<LineBatch>({ batchSn: '', batchSnNumber: 0, ...batch })
  /** Several batches share the production date, so the user has to name the one she means. */
  const needsNumber = ref(false)
  /** The number that a date has brought, and what stood there before: another date brings its own. */
  const brought = shallowRef<{ batchSn: string; instead: Partial<LineBatch> }>()

  function bringNumber(batchSn: string) {
    const { batchSn: former, batchId, batchSnNumber, expireDate } = form
    brought.value = { batchSn, instead: { batchSn: former, batchId, batchSnNumber, expireDate } }
    form.batchSn = batchSn
  }

  function takeNumberBack() {
    if (form.batchSn === brought.value?.batchSn) Object.assign(form, brought.value.instead)
    brought.value = undefined
  }

  function take(known: GoodsBatch) {
    Object.assign(form, toLineBatch(known, ServerConfig.quantityPrecision))
  }

  /** The number that was looked up last, or that the line has brought. */
  let checkedSn = batch?.batchSn

  /**
   * A typed number that exists already stands for that batch. One that has stood here since may have been put
   * on file by its own draft, and keeps the dates that were entered.
   */
  async function batchSnIsAdd(): Promise<void> {
    const batchSn = form.batchSn.trim()
    const wanted = { lstGoodsSn: [goodsSn], lstBatchSn: [batchSn] }
    const [known] = batchSn ? await batchQueryGoodsBatch(wanted, place) : []
    if (form.batchSn.trim() !== batchSn) return
    if (!known) Object.assign(form, { batchSn, batchId: undefined, batchSnNumber: 0 })
    else if (batchSn === checkedSn) form.batchId = known.id
    else take(known)
    checkedSn = batchSn
  }

  async function batchSnGeneratorByProductionDate() {
    if (generator !== productionDate.label || form.batchId) return
    bringNumber(dateFormat(form.produceDate, 'yyyyMMdd'))
    await batchSnIsAdd()
  }

  async function getBatchSnByProductionDate(produceDate: number) {
    const [known, ...others] = await queryGoodsBatch(goodsSn, produceDate, place)
    if (form.produceDate !== produceDate) return
    needsNumber.value = others.length > 0
    if (!known) await batchSnGeneratorByProductionDate()
    else if (!needsNumber.value) {
      bringNumber(known.batchSn)
      take(known)
    }
  }

  async function setDate(picked: BatchDate, time: number) {
    takeNumberBack()
    const dates = datesFrom(picked, time, form, incoming.shelfLife)
    Object.assign(form, dates)
    // These look-ups only save typing, and the number is checked again when it is confirmed.
    const followUp =
      incoming.kind === 'purchase'
        ? getBatchSnByProductionDate(dates.produceDate)
        : batchSnGeneratorByProductionDate()
    await followUp.catch(() => undefined)
  }

  async function suggestNumber() {
    if (generator !== customFormat.label || form.batchSn) return
    const batchSn = await generatorOneBatchSn(goodsSn).catch(() => '')
    form.batchSn ||= batchSn
    await batchSnIsAdd().catch(() => undefined)
  }

  /** What the user had entered, where the number of a date now stands. */
  const replacedNumber = computed(() => {
    const { batchSn, instead } = brought.value ?? {}
    return form.batchSn === batchSn && instead?.batchSn !== batchSn ? instead?.batchSn : undefined
  })
  const mayChangeDates = computed(() => incoming.kind === 'purchase' || !form.batchId)

  return {
    form,
    needsNumber,
    replacedNumber,
    mayChangeDates,
    batchSnIsAdd,
    setDate,
    suggestNumber,
  }
}
