import { computed, ref, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { defineWindow, whileHere } from '@/foundation/platform'
import { getDmsIMAssistantConfigs, getIndustryConfig, saveIndustryConfig } from '../assistantApi'
import type { AssistantDocument, IndustryConfig } from '../assistantTypes'
import { agent, getAISettingObjWithName } from '../profile/agentProfile'
import { tipsOfIndustry } from '../rules/tips'

/** It is published for other apps of the maker. */
const FOREIGN_INDUSTRY = 3

const openIndustryWindow = defineWindow(() => import('./IndustryWindow.vue'))

const mayChoose = () => getUserAccResource('systemConfigEdit')

interface Assistant {
  onChange: () => void
  /** The user is still there to be asked. */
  isShown: () => boolean
}

/** The company's trade, by which it gets its suggested questions. */
export function useIndustry({ onChange, isShown }: Assistant) {
  const published = shallowRef<AssistantDocument>({})
  const publishing = getDmsIMAssistantConfigs().then((sent) => void (published.value = sent))

  /** Nothing until it has been read; empty for a company that has not chosen. */
  const saved = shallowRef<IndustryConfig>()
  const reading = untilItSucceeds(async () => (saved.value = await getIndustryConfig()))
  const trade = async () => saved.value ?? reading.loaded()

  /** Nothing until the profile has been read; empty when that names no trade. */
  const aiAssistantNameSuffix = ref<string>()
  /** The company's profile in words, once they are known. */
  const profileNames = shallowRef<Awaited<ReturnType<typeof getAISettingObjWithName>>>()

  /** Those of the profile's industry hold until the company's own is known. */
  const tips = computed(() => {
    const { assistantIndustryId } = saved.value ?? agent.aiSettingModalData
    return tipsOfIndustry(published.value, assistantIndustryId)
  })

  const industriesOf = () =>
    (published.value.assistantIndustryConfig ?? []).filter(({ id }) => id !== FOREIGN_INDUSTRY)

  async function generateSuffix() {
    const named = await getAISettingObjWithName()
    profileNames.value = named
    aiAssistantNameSuffix.value = `${named.assistantIndustryName ?? ''}${named.firstCategoryName ?? ''}`
  }

  /** An assistant that knows nothing of the shop takes the most usual trade. */
  const takesUsual = () => aiAssistantNameSuffix.value === ''

  function usualChoice(): IndustryConfig {
    const industry = industriesOf().find(({ name }) => name === '零售')
    const category = industry?.industryList.find(({ name }) => name === '女装')
    return { assistantIndustryId: industry?.id, industryId: category?.id }
  }

  async function handleIndustryCheck({ assistantIndustryId, industryId }: IndustryConfig) {
    if (!assistantIndustryId || !industryId) return
    const before = saved.value
    if (assistantIndustryId === before?.assistantIndustryId && industryId === before.industryId)
      return
    await saveIndustryConfig({ assistantIndustryId, industryId })
    saved.value = { assistantIndustryId, industryId }
    onChange()
  }

  async function showIndustryConfigModal() {
    const [stored] = await whileHere(Promise.all([trade(), publishing]))
    const industries = industriesOf()
    let choice = stored.assistantIndustryId ? stored : takesUsual() ? usualChoice() : {}
    const onEdit = (edited: IndustryConfig) => (choice = edited)
    const isConfirmed = await openIndustryWindow({ industries, choice, onEdit })
    if (isConfirmed) return handleIndustryCheck(choice)
    if (!takesUsual() || !mayChoose()) return
    const categories = industries.find(({ id }) => id === choice.assistantIndustryId)?.industryList
    const usual = categories?.find(({ name }) => name === '女装')
    if (usual) await handleIndustryCheck({ ...choice, industryId: usual.id })
  }

  /** Asks a company that has not chosen yet, if the user may choose for it. */
  async function getUserIndustryConfig() {
    const [config] = await Promise.all([unlessFailed(trade()), publishing])
    const isOffered = industriesOf().length > 0 && mayChoose()
    if (config && !config.assistantIndustryId && isOffered && isShown())
      await showIndustryConfigModal()
  }

  return {
    trade,
    tips,
    aiAssistantNameSuffix,
    profileNames,
    generateSuffix,
    getUserIndustryConfig,
    showIndustryConfigModal,
  }
}
