/*
 * Keeps an editable copy of the scheme's settings, guards it against loss and saves it. A load or
 * a save replaces the copy; coming back from the goods or client window only merges the counts and
 * the binding. The binding last read is remembered apart from the copy, which shows whether the
 * user has changed it since.
 */
import { computed, ref, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { isOn, toFlag } from '@/foundation/core/numbers/flags'
import { defineWindow, toastShow, useLoad, useSave, withSpinner } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getDistributionInfo, updateDistributionInfo } from '../api'
import { RESELLER_RIGHTS } from '../rights'
import type { ResellerSettings } from '../types'
import { isRate } from '../../rules/commissions'

const openGoodsRules = defineWindow(() => import('./GoodsRulesWindow.vue'))
const openClientRules = defineWindow(() => import('./ClientRulesWindow.vue'))

export function useResellerSettings() {
  const { saving, run } = useSave()
  const load = useLoad(getDistributionInfo)
  const distributionInfo = ref<ResellerSettings>()
  const isUniform = ref<boolean>()
  // Only these four values count as unsaved input. The counts are left out, so refreshing them
  // does not make the screen dirty.
  const { isDirty, markSaved } = useUnsavedGuard(() => {
    const { oneLevelInterestRates, twoLevelInterestRates, bindForeverRelation } =
      distributionInfo.value ?? {}
    return [oneLevelInterestRates, twoLevelInterestRates, isUniform.value, bindForeverRelation]
  })
  /** As the cloud has told it last. Another one on the screen was chosen since. */
  let storedBinding: ResellerSettings['bindForeverRelation']

  function show(stored: ResellerSettings) {
    // A copy, so that typing does not change the loaded data, from which uniformText is read.
    distributionInfo.value = { ...stored }
    storedBinding = stored.bindForeverRelation
    markSaved()
  }
  watch(load.data, (read) => {
    if (!read) return
    // Set before show, whose markSaved has to record the mode as well.
    isUniform.value = isOn(read.uniformRate)
    show(read)
  })

  /** What is typed or chosen on the screen stays. */
  async function refreshCounts() {
    const read = await unlessFailed(getDistributionInfo())
    const info = distributionInfo.value
    if (!read || !info) return
    // Taken before the merge, since a new binding is a guarded value and would itself look like an
    // edit.
    const wasDirty = isDirty.value
    const { goodsCount, clientCount, bindForeverRelation = storedBinding } = read
    Object.assign(info, { goodsCount, clientCount })
    // With 0 stored and 0 on the screen, a 1 that is read appears. With 0 stored and 1 chosen, the
    // choice stays.
    if (info.bindForeverRelation === storedBinding) info.bindForeverRelation = bindForeverRelation
    storedBinding = bindForeverRelation
    // A screen that was clean stays clean; earlier edits are still unsaved.
    if (!wasDirty) markSaved()
  }

  function save() {
    const info = distributionInfo.value
    if (!info) return undefined
    // Both must be sound in either mode.
    if (![info.oneLevelInterestRates, info.twoLevelInterestRates].every(isRate)) {
      return toastShow('请检查佣金率格式(两位小数)')
    }
    // The mode lives in a ref of its own and is put back as a flag here.
    const sent: ResellerSettings = { ...info, uniformRate: toFlag(isUniform.value) }
    return run(async (ticket) => {
      show(await withSpinner(updateDistributionInfo(sent, load.reload, ticket)))
      toastShow('保存成功')
    })
  }

  return {
    load,
    distributionInfo,
    isUniform,
    saving,
    save,
    /** Tells of the stored mode, not of the switch. */
    uniformText: computed(() => (isOn(load.data.value?.uniformRate) ? '统一比例' : '自定义比例')),
    mayEdit: getUserAccResource(RESELLER_RIGHTS.ruleEdit),
    // The counts are read again once the window is done, as its switches may have changed them.
    openGoodsModal: (isSingleSetting: boolean) =>
      openGoodsRules({ isSingleSetting }).then(refreshCounts),
    openClientListModal: () => openClientRules().then(refreshCounts),
  }
}
