import { ref, shallowRef } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { defineWindow } from '@/foundation/platform'
import { getIndustryConfig, saveIndustryConfig } from '../assistantApi'
import type { AssistantDocument, IndustryConfig } from '../assistantTypes'
import { agent, getAISettingObjWithName } from '../profile/agentProfile'

/** It is published for other apps of the maker. */
const FOREIGN_INDUSTRY = 3

const openIndustryWindow = defineWindow(() => import('./IndustryWindow.vue'))

interface Assistant {
  /** Puts the suggested questions of an industry in force. */
  apply: (industryId?: number) => void
  onChange: () => void
  /** The user is still there to be asked. */
  isShown: () => boolean
}

/** The company's trade, by which it gets its suggested questions. */
export function useIndustry(
  published: () => AssistantDocument,
  { apply, onChange, isShown }: Assistant,
) {
  const saved = shallowRef<IndustryConfig>({})
  const aiAssistantNameSuffix = ref('')
  /** The company's profile in words, once they are known. */
  const profileNames = shallowRef<Awaited<ReturnType<typeof getAISettingObjWithName>>>()

  const industriesOf = () =>
    (published().assistantIndustryConfig ?? []).filter(({ id }) => id !== FOREIGN_INDUSTRY)

  async function generateSuffix() {
    const named = await getAISettingObjWithName()
    profileNames.value = named
    aiAssistantNameSuffix.value = `${named.assistantIndustryName ?? ''}${named.firstCategoryName ?? ''}`
  }

  function usualChoice(): IndustryConfig {
    const industry = industriesOf().find(({ name }) => name === '零售')
    const category = industry?.industryList.find(({ name }) => name === '女装')
    return { assistantIndustryId: industry?.id, industryId: category?.id }
  }

  async function handleIndustryCheck({ assistantIndustryId, industryId }: IndustryConfig) {
    if (!assistantIndustryId || !industryId) return
    const { assistantIndustryId: savedIndustry, industryId: savedCategory } = saved.value
    if (assistantIndustryId === savedIndustry && industryId === savedCategory) return
    await saveIndustryConfig({ assistantIndustryId, industryId })
    saved.value = { assistantIndustryId, industryId }
    onChange()
    apply(assistantIndustryId)
  }

  async function showIndustryConfigModal() {
    const industries = industriesOf()
    let choice = saved.value.assistantIndustryId ? saved.value : usualChoice()
    const onEdit = (edited: IndustryConfig) => (choice = edited)
    const isConfirmed = await openIndustryWindow({ industries, choice, onEdit })
    if (isConfirmed) return handleIndustryCheck(choice)
    if (aiAssistantNameSuffix.value) return
    // An assistant that knows nothing of the shop takes the most usual trade.
    const categories = industries.find(({ id }) => id === choice.assistantIndustryId)?.industryList
    const usual = categories?.find(({ name }) => name === '女装')
    if (usual) await handleIndustryCheck({ ...choice, industryId: usual.id })
  }

  /** Asks a company that has not chosen yet, if the user may choose for it. */
  async function getUserIndustryConfig() {
    const config = await getIndustryConfig()
    if (!config) return
    saved.value = config
    apply(config.assistantIndustryId)
    const isOffered = industriesOf().length > 0 && getUserAccResource('systemConfigEdit')
    if (!config.assistantIndustryId && isOffered && isShown()) await showIndustryConfigModal()
  }

  /** The tips of the profile's industry hold until the company's own is known. */
  const applyOfProfile = () => apply(agent.aiSettingModalData.assistantIndustryId)

  return {
    saved,
    aiAssistantNameSuffix,
    profileNames,
    generateSuffix,
    applyOfProfile,
    getUserIndustryConfig,
    showIndustryConfigModal,
  }
}
