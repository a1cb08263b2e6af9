/*
 * Reads and writes the assistant's profile and the tags offered in it. The profile travels as one
 * JSON text, which is parsed and checked on the way in and written whole on the way out. Tags come
 * from two sources, the published document and the company's own groups, and both pass through the
 * same flattening, which marks where they came from. Replies that lack what the callers need end
 * in a RequestError instead of an empty result.
 */
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { type AgentProfile, type AiTag, type SentTagGroup, TagType } from './profileTypes'

interface StoredProfile {
  /**
   * Undefined when the back end gives none.
   */
  id?: number
  config: Sent<AgentProfile>
}

/** The company's profile; without one, an empty record. */
export async function getAgentConfig(): Promise<StoredProfile> {
  type Reply = Envelope<{ id: number; config: string }>
  const path = '/ai/getAgentConfig.ac'
  const stored = accepted(await diraServices.post<Reply>(path, undefined, { ignoreError: true }))
  if (!stored?.id && !stored?.config) return { config: {} }
  const config = parseJson(stored.config)
  // Text that holds no JSON object must fail here. Passed on as an empty profile, it could be
  // replaced by the next save.
  if (!isRecord(config)) throw new RequestError('badReply')
  return { id: stored.id ?? undefined, config }
}

/** Gives the id under which it is stored from now on. */
export async function saveOrUpdateAgentConfig(
  profile: AgentProfile,
  id?: number,
  ticket?: SaveTicket,
) {
  // The field assistantIndustryId goes out as 0 whatever the profile holds; the chosen businesses
  // are in assistantIndustryIdList.
  const body = { config: JSON.stringify({ ...profile, assistantIndustryId: 0 }), id }
  type Reply = Envelope<{ id: number }>
  const path = '/ai/saveOrUpdateAgentConfig.ac'
  const saved = accepted(await diraServices.post<Reply>(path, body, { ticket }))
  // A reply without an id keeps the one that was passed in.
  return saved?.id ?? id
}

/**
 * Turns groups into one flat list, in which each tag carries the type of its group. A group
 * without tags adds nothing, and null from the back end becomes undefined or an empty value.
 */
const tagsOf = (groups: SentTagGroup[], isCustom: boolean): AiTag[] =>
  groups.flatMap(({ type, tagList }) =>
    (tagList ?? []).map(({ id, name, optimisticLockVersion, parentId, hasSecondCategory }) => ({
      id: id ?? '',
      name: name ?? '',
      type: type ?? 0,
      isCustom,
      optimisticLockVersion: optimisticLockVersion ?? undefined,
      parentId: parentId ?? undefined,
      hasSecondCategory: hasSecondCategory ?? undefined,
    })),
  )

/** The tags that the maker offers to everybody. */
export const getDefaultAiSettingTagList = async () =>
  tagsOf((await getDmsDocument<SentTagGroup[] | null>('aiAssistantSetting')) ?? [], false)

/** The company's own. The reply is a bare list; anything else is a refusal. */
export async function getAllTagGroupList(): Promise<AiTag[]> {
  // Asks for the types 4 to 10, which are all that TagType knows.
  const body = { typeList: Object.values(TagType) }
  const reply = await diraServices.post<SentTagGroup[]>('/tagGroup/getAllTagGroupList.ac', body)
  if (Array.isArray(reply)) return tagsOf(reply, true)
  throw new RequestError('refused', { body: reply, message: '获取自定义标签失败,请重试' })
}

/** A tag that has no id yet is created. Gives what the back end adds to it. */
export async function saveTag(
  tag: Pick<AiTag, 'id' | 'name' | 'type' | 'optimisticLockVersion'>,
): Promise<Pick<AiTag, 'id' | 'optimisticLockVersion'>> {
  const { id, name, type, optimisticLockVersion } = tag
  const group = { show_order: 100, marking_type: 1, marking_rule: 1, state: 1, id: -1, name: '' }
  // With an empty id the last spread adds nothing, so a new tag goes out without id or lock
  // version; an existing one sends both.
  const body = {
    tagGroupSaveDTO: { ...group, type },
    state: 1,
    name,
    show_order: 100,
    color_code: '',
    remark: '',
    ...(id && { id, optimisticLockVersion }),
  }
  type Reply = Envelope<{ id: number; optimisticLockVersion: number }>
  const reply = await diraServices.post<Reply>('/tag/saveTag.ac', body)
  const saved = accepted(reply)
  // A tag without an id could be neither chosen nor put under a category, so an accepted reply
  // that lacks one counts as a refusal too.
  if (!saved?.id) throw new RequestError('refused', { body: reply })
  return { id: saved.id, optimisticLockVersion: saved.optimisticLockVersion ?? undefined }
}
