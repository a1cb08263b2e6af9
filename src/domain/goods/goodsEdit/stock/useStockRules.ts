/*
 * Drives the switches for stock warnings, batches and serial numbers. They write to the draft and
 * take effect with the save. The warning switch has no field of its own: it is on while a limit is
 * set or the user has just turned it on, and the number of notices that would report a warning is
 * read along with it.
 */
import { setting } from '@/domain/company/settings'
import { computed, ref, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { cut } from '@/foundation/core/numbers/exact'
import { showConfirm, toastShow, useScreen } from '@/foundation/platform'
import { getAllNoticelist } from '../../api/notices'
import { isSet } from '../../rules/unitPrices'
import type { Figure } from '../../types'
import type { GoodsEditor } from '../editor'

/**
 * A missing limit becomes null and not 0, since 0 would be a limit of its own.
 */
const companyLimit = (limit: Figure = '') =>
  isSet(limit) ? cut(limit, ServerConfig.quantityPrecision) : null

/** The kinds of notices that have nothing to do with a goods item's stock. */
const notExistNoticeType = [1, 3, 4, 5, 6, 7, 17]

/** The switches that say how a goods item's stock is kept and watched. */
export function useStockRules(editor: GoodsEditor) {
  const hasLimits = () =>
    isSet(editor.draft.good.warnNumberLow) || isSet(editor.draft.good.warnNumberTop)
  /** The fields stay while the user empties them. */
  const isSwitchedOn = ref(hasLimits())
  // The limits count too, so the switch follows a draft that gains them later, for instance
  // through a merge.
  const isWarnOpen = computed(() => isSwitchedOn.value || hasLimits())

  /** How many notices tell of a warning, once they could be read. */
  const isWarnNum = ref<number>()
  async function countNotices(isOn: boolean): Promise<void> {
    // Both a switched-off warning and a failed request leave the number undefined, which differs
    // from 0, where notices were read and none applies.
    const notices = isOn ? await unlessFailed(getAllNoticelist()) : undefined
    isWarnNum.value = notices?.filter(
      ({ noticeType, noticeSwitch }) =>
        noticeType && noticeSwitch === 1 && !notExistNoticeType.includes(noticeType),
    ).length
  }
  watch(isWarnOpen, countNotices, { immediate: true })
  // Counts again when the notices were changed elsewhere, as the switch itself does not move then.
  useScreen().onStale('workNotices', () => countNotices(isWarnOpen.value))

  function modifyWarnNum(isOn = false): void {
    isSwitchedOn.value = isOn
    // Switching off has to clear both limits, because a single one left would keep `isWarnOpen`
    // true.
    editor.draft.good.warnNumberLow = isOn ? companyLimit(setting('warnNumberLow')) : null
    editor.draft.good.warnNumberTop = isOn ? companyLimit(setting('warnNumberTop')) : null
  }

  async function goodBatchEnableChange(isOn = false): Promise<void> {
    const question = '停用批次后, 有批次库存数据错误的风险，请确认是否需要关闭批次?'
    // Asks only if the stored goods already keep batches. A switch turned on and off again before
    // the save puts no data at risk.
    const isRisky = !isOn && editor.stored?.good.batchEnable
    if (isRisky && !(await showConfirm(question, { buttons: ['取消', '确认'] }))) return
    editor.draft.good.batchEnable = isOn ? 1 : 0
  }

  function modifySerialnoEnableSetting(isOn = false): void {
    // With two units, for example, the draft stays unchanged and the user is told why. Switching
    // off is possible with any number of units.
    if (isOn && editor.draft.unitList.length > 1) toastShow('序列号和主辅单位不能同时开启')
    else editor.draft.good.serialnoEnable = isOn ? 1 : 0
  }

  return {
    isWarnOpen,
    isWarnNum,
    offersBatches: Boolean(setting('goodsBatchEnable') || editor.draft.good.batchEnable),
    offersSerialNos: Boolean(setting('snlistEnable') || editor.draft.good.serialnoEnable),
    modifyWarnNum,
    goodBatchEnableChange,
    modifySerialnoEnableSetting,
  }
}
