import { RequestError } from '@/foundation/core/http'
import { checkRight, keepBothTicks, toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { chooseMany } from '@/foundation/widgets'
import { getClient } from '../api'
import { getTagsToChoose, updateClientTagRelation } from '../tags/api'
import { getHeldTags, type TagHolder } from '../tags/heldTags'
import { addTag } from '../tags/tagNames'
import type { ClientTag } from '../types'

const LIMIT = {
  count: 20,
  message:
    '为了保障功能合理使用，单个客户最多支持20个标签，如有问题，可以反馈给我们的业务顾问，感谢理解~',
}

interface TagPicker {
  selected?: readonly Pick<ClientTag, 'id'>[]
  /** The tags narrow a list: none stands for all, there is no limit, and none can be added. */
  isFilter?: boolean
}

/** Answers the ticked tags, which may be none. */
export async function pickClientTags({ selected = [], isFilter }: TagPicker = {}) {
  if (!checkRight('clientTagView', { toast: '无客户标签查看权限,请联系管理员' })) return undefined
  const ids = selected.map(({ id }) => id)
  const forOneClient = {
    title: '添加标签',
    limit: LIMIT,
    add: async (name: string) => void (await addTag('新增成功', name)),
  }
  return chooseMany<ClientTag>({
    ...(isFilter ? { title: '选择标签', allText: '全部' } : forOneClient),
    async items() {
      const tags = await getTagsToChoose()
      const isChosen = ({ id }: ClientTag) => ids.includes(id)
      return [...tags.filter(isChosen), ...tags.filter((tag) => !isChosen(tag))]
    },
    key: (tag) => tag.id,
    text: (tag) => tag.name,
    selected: ids,
    searchable: true,
    emptyText: '还没有标签',
  })
}

const idsOf = (tags: readonly ClientTag[]) => tags.map(({ id }) => id)

/** The tags with those that a colleague has given the client meanwhile. */
async function withTheirs(clientId: number, before: readonly ClientTag[], chosen: ClientTag[]) {
  const stored = await readHeldTags(await getClient(clientId))
  const kept = await keepBothTicks(before, idsOf(stored), idsOf(before), idsOf(chosen))
  return kept.flatMap((id) => [...chosen, ...stored].find((tag) => tag.id === id) ?? [])
}

/** A change replaces all her tags, so none is made while those that she holds are not known. */
async function readHeldTags(client: TagHolder): Promise<ClientTag[]> {
  const held = await getHeldTags(client)
  if (held) return held
  throw new RequestError('refused', { message: '无法读取该客户现有的标签，暂时不能修改' })
}

/** Lets the user choose a saved client's tags, and stores them at once. `shown` are those on the screen. */
export async function editClientTags(
  client: TagHolder,
  shown?: ClientTag[],
): Promise<ClientTag[] | undefined> {
  if (!checkRight('clientEdit')) return undefined
  const before = shown ?? (await whileHere(readHeldTags(client)))
  const chosen = await pickClientTags({ selected: before })
  if (!chosen) return undefined
  const tags = await withSpinner(withTheirs(client.id, before, chosen))
  await withSpinner(updateClientTagRelation(client.id, tags))
  toastShow('修改成功')
  return tags
}
