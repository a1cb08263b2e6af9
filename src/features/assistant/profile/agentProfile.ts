import { shallowReactive } from 'vue'
import { AppContext, onSessionEnd } from '@/foundation/core/appContext'
import type { SaveTicket } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { untilItSucceeds } from '@/foundation/core/http/untilItSucceeds'
import { getAreaByCode } from '@/foundation/core/places/areas'
import { markStale } from '@/foundation/platform'
import { namesOf, newProfile } from '../rules/agentProfile'
import {
  getAgentConfig,
  getAllTagGroupList,
  getDefaultAiSettingTagList,
  saveOrUpdateAgentConfig,
  saveTag,
} from './profileApi'
import { type AgentProfile, type AiTag, TagType } from './profileTypes'

const signedOut = () => ({
  aiSettingModalData: newProfile(),
  aiSettingDataId: undefined as number | undefined,
})

/** The company's profile, as it was stored last. */
export const agent = shallowReactive(signedOut())

const loading = untilItSucceeds(async () => {
  const { id, config } = await getAgentConfig()
  agent.aiSettingDataId = id
  agent.aiSettingModalData = filled<AgentProfile>(newProfile(), config)
})
onSessionEnd(() => {
  loading.forget()
  Object.assign(agent, signedOut())
})

/** It throws while the profile cannot be read: nobody may then save over it. */
export const agentLoaded = loading.loaded

/** Reads it again, as a colleague may have changed it since this user signed in. */
export function reloadAgent(): Promise<void> {
  loading.forget()
  return agentLoaded()
}

export async function saveSetting(profile: AgentProfile, ticket?: SaveTicket): Promise<void> {
  await agentLoaded()
  agent.aiSettingDataId = await saveOrUpdateAgentConfig(profile, agent.aiSettingDataId, ticket)
  agent.aiSettingModalData = profile
  markStale('agentProfile')
}

/** The same for every company, so one reading serves the run. */
const defaultAISettingTagList = untilItSucceeds(getDefaultAiSettingTagList)

/** What the options of the profile are called: the maker's, then the company's own. */
export async function mergeTagList(): Promise<AiTag[]> {
  const lists = await Promise.all([defaultAISettingTagList.loaded(), getAllTagGroupList()])
  return lists.flat()
}

/** The profile in words. */
export async function getAISettingObjWithName() {
  await agentLoaded()
  const profile = agent.aiSettingModalData
  const [tags, cityCodeNameList] = await Promise.all([
    mergeTagList(),
    getAreaByCode(profile.cityCodeList),
  ])
  return { ...profile, ...namesOf(profile, tags), cityCodeNameList }
}

/** A shop that has told nothing yet sells what its company's industry says. Tells whether it was so. */
export async function addFirstCategory(): Promise<boolean> {
  await agentLoaded()
  if (!agent.aiSettingModalData.firstCategoryId) await reloadAgent()
  const profile = agent.aiSettingModalData
  if (profile.firstCategoryId) return false
  const { industryName: name } = AppContext
  const type = TagType.firstCategory
  const offered = (await mergeTagList()).find((tag) => tag.type === type && tag.name === name)
  const { id: firstCategoryId } = offered ?? (await saveTag({ id: '', name, type }))
  await saveSetting({ ...profile, firstCategoryId })
  return true
}
