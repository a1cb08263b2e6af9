import { computed, shallowRef } from 'vue'
import { pickCreditPeriod } from '@/features/clients/pickers/creditPeriod'
import { creditPeriodSummary } from '@/features/clients/rules/creditPeriod'
import type { CreditPeriodRule } from '@/features/clients/types'
import { filled } from '@/foundation/core/http/sent'
import { showAlert, toastShow } from '@/foundation/platform'
import { getGeneralRule, saveGeneralRule } from './api'
import { toGeneralRule } from './parameters'

/** The credit period of all clients who have none of their own. */
export function useGeneralRule() {
  /** Missing until it is loaded or chosen. What is not known is never saved over. */
  const rule = shallowRef<Partial<CreditPeriodRule>>()
  /** The user's own choice, while it is unsaved. */
  const chosen = shallowRef<Partial<CreditPeriodRule>>()
  /** What a save has ended by switching credit periods off. Switched on again, it is back. */
  const ended = shallowRef<Partial<CreditPeriodRule>>()
  const known = computed(
    () => (rule.value?.creditPeriodMode ? rule.value : ended.value) ?? rule.value,
  )
  const current = computed(() => chosen.value ?? known.value)

  async function load() {
    const reply = await getGeneralRule().catch(() => undefined)
    if (reply?.statusCode !== 1) return toastShow(reply?.content || '获取通用账期失败')
    const { object: stored } = reply
    const isKnown = !stored || stored.creditPeriodMode != null
    if (isKnown) rule.value = filled<Partial<CreditPeriodRule>>({}, stored)
  }
  void load()

  async function edit() {
    chosen.value =
      (await pickCreditPeriod({ rule: current.value, isGeneral: true })) ?? chosen.value
  }

  /** Answers whether nothing is left to store. */
  async function save(isEnabled: boolean): Promise<boolean> {
    // A colleague may have chosen another one meanwhile.
    if (!chosen.value) await load()
    if (!current.value) return true
    const sent = toGeneralRule(current.value, isEnabled)
    const reply = await saveGeneralRule(sent).catch(() => undefined)
    if (reply?.statusCode !== 1) {
      await showAlert(reply?.content || '公司配置已保存，但通用账期保存失败，请重试')
      return false
    }
    ended.value = isEnabled ? undefined : current.value
    rule.value = sent
    chosen.value = undefined
    return true
  }

  const summary = computed(() =>
    current.value?.creditPeriodMode ? creditPeriodSummary(current.value) : '',
  )

  return { chosen, summary, edit, save }
}

export type GeneralRule = ReturnType<typeof useGeneralRule>
