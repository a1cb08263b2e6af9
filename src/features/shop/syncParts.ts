import { toastShow } from '@/foundation/platform'
import { chooseMany } from '@/foundation/widgets'
import { SYNC_PARTS, type SyncPart } from './rules/synchronising'

/** What to take from the catalogue: its keys for the request, and its names for the user. */
export async function pickSyncParts(): Promise<{ synType: string; text: string } | undefined> {
  const parts = await chooseMany<SyncPart>({
    title: '选择同步内容',
    items: SYNC_PARTS,
    key: ({ value }) => value,
    text: ({ text }) => text,
  })
  if (!parts) return undefined
  if (parts.length === 0) {
    toastShow('请选择同步内容')
    return pickSyncParts()
  }
  return {
    synType: parts.map(({ value }) => value).join(','),
    text: parts.map(({ text }) => text).join('、'),
  }
}

export const syncQuestion = (text: string) =>
  `同步会将Brindle店铺商品的${text}重新按内部商品重置，是否继续？`
