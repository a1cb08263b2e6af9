import { withIds } from '@/foundation/core/http/identified'
import type { Sent } from '@/foundation/core/http/sent'
import type { MerchantCertificate } from '@/foundation/session/types'

interface Industry {
  id: number
  name: string
}

export interface IndustryLists {
  industryAttribute: { id: number; attribute: string }[]
  industry: Industry[]
  /** The company's own industry, under the name that it gave. */
  customizeIndustry?: Industry
}

/** What can be chosen: a choice goes by its id. */
export const toIndustryLists = (sent?: Sent<IndustryLists> | null): IndustryLists => ({
  industryAttribute: (sent?.industryAttribute ?? []).flatMap(({ id, attribute }) =>
    id ? { id, attribute: attribute ?? '' } : [],
  ),
  industry: withIds(sent?.industry),
  customizeIndustry: withIds([sent?.customizeIndustry ?? {}])[0],
})

export interface IndustryChoice {
  industryAttributeId?: number
  industryId?: number
  customizeIndustry?: string
}

export const OTHER = { id: 17, name: '其他' }
/** For a company's own industry where the cloud lists no "其他". */
const UNLISTED_ID = 999

/** The industries to choose from. The last is "其他", which stands for the company's own. */
export function industryTiles({ industry, customizeIndustry }: IndustryLists): Industry[] {
  const other = customizeIndustry ?? industry.find(({ name }) => name === OTHER.name)
  const named = industry.filter(({ name }) => name !== OTHER.name)
  return [...named, { id: other?.id || UNLISTED_ID, name: OTHER.name }]
}

export const isOther = (lists: IndustryLists, industryId?: number) =>
  industryId === OTHER.id || industryId === industryTiles(lists).pop()?.id

/** What the certificate says, as far as the lists still offer it. */
export function presentChoice(
  lists: IndustryLists,
  certificate?: Sent<MerchantCertificate>,
): IndustryChoice {
  const tiles = industryTiles(lists)
  const industryId = Number(certificate?.industryId)
  const tile = isOther(lists, industryId) ? tiles.pop() : tiles.find(({ id }) => id === industryId)
  const attribute = lists.industryAttribute.find(
    ({ id }) => id === Number(certificate?.industryAttributeId),
  )
  return {
    industryAttributeId: attribute?.id,
    industryId: tile?.id,
    customizeIndustry: lists.customizeIndustry?.name ?? certificate?.customizeIndustry ?? undefined,
  }
}

export function findChoiceFault(choice: IndustryChoice): string | undefined {
  if (!choice.industryAttributeId) return '请选择属性'
  return choice.industryId ? undefined : '请选择行业'
}

export function findOwnNameFault(name: string): string | undefined {
  if (name.length > 10) return '行业字符长度不得大于10！'
  return name ? undefined : '行业不能为空！'
}

/** The typed name goes only with "其他". */
export function toSentChoice(
  lists: IndustryLists,
  { customizeIndustry, ...ids }: IndustryChoice,
): IndustryChoice {
  return isOther(lists, ids.industryId) && customizeIndustry ? { ...ids, customizeIndustry } : ids
}
