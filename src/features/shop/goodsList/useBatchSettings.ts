/*
 * Changes one setting for many shop goods: units, labels, goods type, visibility, freight template
 * or minimum order quantity. The actions on ticked goods read the ticks through the getter handed
 * in, stop with a message when there is no id to send, and then ask for a value or a confirmation
 * where one is needed. Two actions, enabling all units and setting the minimum for all goods,
 * ignore the ticks. A finished change marks 'shopGoods' stale, except that freight does so only
 * when goods were newly registered. Visibility and the minimum for all goods go out in several
 * requests, so they mark the list stale after a failure too.
 */
import { chunkArray } from '@/foundation/core/collections/collections'
import { isRefused, pauseInSession } from '@/foundation/core/http'
import {
  defineWindow,
  markStale,
  openDialog,
  showAlert,
  showChoice,
  showConfirm,
  toastShow,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { withProgress } from '@/foundation/services'
import { runInTurn } from '@/foundation/services/progress/runInTurn'
import { chooseOption } from '@/foundation/widgets'
import { chargesByWeight } from '../freightApi'
import {
  getUnknownGoods,
  GOODS_AT_ONCE,
  openAllCommodityUnit,
  openPartCommodityUnit,
  registerGoods,
  setBatchMinimum,
  setFreight,
  setGoodsType,
  setLabel,
  setMinimumOfPage,
  setVisibility,
} from '../goodsApi'
import { confirmMissingWeight } from '../missingWeight'
import { getMinimumMsg, type MinimumCounts } from '../rules/minimum'
import { GOODS_TYPES, VISIBLE_LEVELS } from '../rules/shopGoodsQuery'
import type { ShopLabel } from '../shopLabels'
import type { ShopGoodsRow } from '../types'
import MinimumBox from './MinimumBox.vue'
import { tellFlashSaleNote } from './tellOutcome'
import { pickFreight } from '../pickers/freight'

const openVisibility = defineWindow(() => import('./VisibilityWindow.vue'))

const MAX_NAMES = 5
const PAUSE_MS = 1000
/** Where the back end has no word of its own. */
const UNITS_ENABLED = '启用成功'
const CONFIRM = { buttons: ['取消', '确认'] } as const

/**
 * Adds up the counts of two pages. The total is no sum: it is taken from the later reply, so it
 * follows goods that come or go during the run. For example, 3 and 4 picked goods with totals of
 * 250 and 251 become 7 of 251.
 */
const sumOf = (one: MinimumCounts, other: MinimumCounts): MinimumCounts => ({
  totalCount: other.totalCount,
  pickGoodsNum: one.pickGoodsNum + other.pickGoodsNum,
  pickGoodsSkuNum: one.pickGoodsSkuNum + other.pickGoodsSkuNum,
  flashSaleGoodsNum: one.flashSaleGoodsNum + other.flashSaleGoodsNum,
  neverOnSaleNum: one.neverOnSaleNum + other.neverOnSaleNum,
})

/** Settings of many shop goods at once. */
export function useBatchSettings(
  selected: () => readonly ShopGoodsRow[],
  labels: () => readonly ShopLabel[],
) {
  // Rows without an id drop out, since an empty array flattens to nothing: rows with the ids 7,
  // none and 9 give [7, 9]. The ticks are read anew at each call.
  const spuIds = () => selected().flatMap(({ spuId }) => spuId ?? [])
  // Counts ids, not rows, so ticked rows that all lack an id are treated like no ticks.
  const isEmpty = () => spuIds().length === 0

  async function enableAllUnits() {
    if (!(await showConfirm('所有商品的主辅单位都将在微商城启用，是否确认启用'))) return
    // A text in the reply is shown as it is; the fixed wording steps in when the reply is empty.
    await showAlert((await withSpinner(openAllCommodityUnit())) || UNITS_ENABLED)
    markStale('shopGoods')
  }

  async function openPartCommodityUnits() {
    if (isEmpty()) return toastShow('请选择商品操作')
    await showAlert((await withSpinner(openPartCommodityUnit(spuIds()))) || UNITS_ENABLED)
    markStale('shopGoods')
  }

  // With 1 the chosen label is put on the goods, with 0 it is taken off them. The flag picks the
  // title of the list and goes along with the request.
  async function openSelectLabelModal(isSet: 0 | 1) {
    if (isEmpty()) return showAlert('请选择商品之后再设置标签！')
    const note =
      '所选商品包含参与秒杀活动的商品，默认不执行操作，未参与秒杀活动的商品可正常执行操作'
    toastShow(note, { position: 'top' })
    const label = await chooseOption(isSet ? '批量设置标签' : '批量取消标签', labels())
    if (!label) return
    const told = await withSpinner(setLabel(spuIds(), label.value, isSet))
    toastShow(told || '设置成功', { duration: 'short' })
    markStale('shopGoods')
  }

  async function batchSetGoodsType() {
    if (isEmpty()) return showAlert('请勾选最少一个商品！')
    const type = await chooseOption<number>('批量设置商品类型', GOODS_TYPES)
    if (!type) return
    await withSpinner(setGoodsType(spuIds(), type.value))
    toastShow('商品类型设置成功！', { duration: 'short' })
    markStale('shopGoods')
  }

  async function openSetVisibleLevelBatchModal() {
    if (isEmpty()) return toastShow('请选择商品后再设置可见权限！')
    tellFlashSaleNote('top')
    const visibility = await openVisibility({})
    if (!visibility) return
    // The lookup only serves the wording of the question. The request carries the whole answer of
    // the window, not just its level.
    const level = VISIBLE_LEVELS.find(({ value }) => value === visibility.visibleLevel)
    if (!(await showConfirm(`已勾选的商品将设置为【${level?.text}】`, CONFIRM))) return
    try {
      // The ids go out in chunks of at most GOODS_AT_ONCE. If that were 100, 250 ids would become
      // chunks of 100, 100 and 50, and the size function lets progress count goods instead of
      // chunks.
      await runInTurn({
        text: '正在设置',
        items: chunkArray(spuIds(), GOODS_AT_ONCE),
        size: (chunk) => chunk.length,
        work: (chunk) => setVisibility(chunk, visibility),
      })
      toastShow('设置成功！', { duration: 'short' })
    } finally {
      // Chunks sent before a failure stay changed, so the list is marked stale whether or not the
      // run got to its end.
      markStale('shopGoods')
    }
  }

  /** Which of the goods to look at for a missing weight, or nothing to stop. */
  async function knownGoods(
    ids: number[],
  ): Promise<{ examined: number[]; areNew?: true } | undefined> {
    // A falsy reply ends the whole action. The value true carries no list of unknown goods, so
    // every id is examined; otherwise the reply names the goods that must be registered first.
    const unknown = await whileHere(getUnknownGoods(ids))
    if (!unknown) return undefined
    if (unknown === true) return { examined: ids }
    // Keeps the dialog short: of seven names the first five are shown, followed by a line of dots,
    // while exactly five are shown without dots.
    const names = unknown.names.slice(0, MAX_NAMES)
    const text = [
      '由于数据结构的更新，请点击“立即同步”按钮来同步部分商品数据。',
      '若点击“取消”，将不对该部分商品批量设置运费模板。',
      '',
      '同步商品的商品名称如下：',
      ...names,
      ...(unknown.names.length > MAX_NAMES ? ['......'] : []),
    ]
    // The buttons count from 1, so 0 means that none was chosen and the action stops. The first
    // button leaves the unknown goods out of the weight check: of the ids 1, 2 and 3 with 2
    // unknown, 1 and 3 are examined. The second registers them and has all ids examined.
    const answer = await showChoice(text.join('\n'), ['取消', '立即同步'])
    if (answer === 0) return undefined
    if (answer === 1) return { examined: ids.filter((id) => !unknown.spuIds.includes(id)) }
    await withSpinner(registerGoods(unknown.spuIds))
    return { examined: ids, areNew: true }
  }

  async function handleDeliveryTemplate() {
    if (isEmpty()) return toastShow('请选择商品之后再设置运费模板！')
    // The ids are read once, before the first question, so the goods that are checked are the ones
    // the template is set for, even if the ticks change meanwhile.
    const ids = spuIds()
    const known = await knownGoods(ids)
    if (!known) return
    await applyFreight(ids, known.examined)
    // No row shows its template, so the ticks stay for the next batch.
    if (known.areNew) markStale('shopGoods')
  }

  async function applyFreight(ids: number[], examined: number[]) {
    tellFlashSaleNote()
    const templet = await pickFreight()
    if (!templet) return
    // A template without an id stands for free delivery. It has its own question and is sent as 0.
    const isFree = !templet.id
    // Missing weights matter only when the template charges by weight. With nothing to examine,
    // the request that would find this out is skipped as well.
    if (examined.length > 0 && (await whileHere(chargesByWeight(templet)))) {
      if (!(await confirmMissingWeight({ spuIds: examined }, '继续应用'))) return
    }
    const question = isFree ? '选中的商品将免邮' : `选中的商品将使用【${templet.templetName}】模板`
    if (!(await showConfirm(question, CONFIRM))) return
    await withSpinner(setFreight(ids, templet.id ?? 0))
    toastShow('设置成功！', { duration: 'short' })
  }

  async function tellMinimum(counts: MinimumCounts) {
    await showAlert(getMinimumMsg(counts))
    markStale('shopGoods')
  }

  async function openMinimumPopup() {
    if (isEmpty()) return toastShow('请选择商品操作')
    const minimum = await openDialog(MinimumBox, { message: '将选中商品的起订量设置为' })
    // Only undefined means that the box was left without an answer. Comparing with it, rather than
    // testing for a truthy value, lets a minimum of 0 through.
    if (minimum !== undefined)
      await tellMinimum(await withSpinner(setBatchMinimum(spuIds(), minimum)))
  }

  function dealAllminimumTask(minimum: number) {
    return withProgress('正在处理中...', async (report) => {
      // The first page is needed before the loop, because its reply tells how many goods there
      // are.
      let counts = await setMinimumOfPage(1, minimum)
      // Goes on while the pages already done cover fewer goods than the total. With 100 at once
      // and 250 goods, pages 2 and 3 run and page 4 does not, as 300 is not below 250. With 100
      // goods or none, the first page is the only one.
      for (let page = 2; (page - 1) * GOODS_AT_ONCE < counts.totalCount; page++) {
        const { pickGoodsNum, totalCount } = counts
        report(pickGoodsNum / totalCount, `正在处理中${pickGoodsNum}/${totalCount} ...`)
        // Leaves a second between two pages; there is no wait before the first or after the last.
        await pauseInSession(PAUSE_MS)
        counts = sumOf(counts, await setMinimumOfPage(page, minimum))
      }
      return counts
    })
  }

  async function dealAllMinimum() {
    const message = '设置【全部商品】起订量可能需要较长时间，请耐心等待'
    const minimum = await openDialog(MinimumBox, { message })
    if (minimum === undefined) return
    try {
      await tellMinimum(await dealAllminimumTask(minimum))
    } catch (error) {
      // Pages handled before the failure keep their new minimum. Marking the list comes first, so
      // it also happens for the errors that are thrown on.
      markStale('shopGoods')
      // A refusal is told to the user with its own message; any other error goes on to the caller.
      if (!isRefused(error)) throw error
      await showAlert(error.message)
    }
  }

  return {
    enableAllUnits,
    openPartCommodityUnits,
    openSelectLabelModal,
    batchSetGoodsType,
    openSetVisibleLevelBatchModal,
    handleDeliveryTemplate,
    openMinimumPopup,
    dealAllMinimum,
  }
}
