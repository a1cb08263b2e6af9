import { checkRight, keepBothTicks, toastShow, withSpinner } from '@/foundation/platform'
import { chooseMany } from '@/foundation/widgets'
import { getClient } from '../api'
import { getTagsToChoose, updateClientTagRelation } from '../tags/api'
import { addTag } from '../tags/tagNames'
import type { ClientTag, ClientVO, TagRelation } from '../types'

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
const toTag = ({ tagId, name }: TagRelation): ClientTag => ({ id: tagId, name })

/** The tags with those that a colleague has given the client meanwhile. */
async function withTheirs(
  form: object,
  clientId: number,
  before: readonly ClientTag[],
  chosen: ClientTag[],
) {
  const { clientTagRelationVOList } = await getClient(clientId)
  const stored = clientTagRelationVOList?.map(toTag)
  if (!stored) return chosen
  const kept = await keepBothTicks(form, idsOf(stored), idsOf(before), idsOf(chosen))
  return kept.flatMap((id) => [...chosen, ...stored].find((tag) => tag.id === id) ?? [])
}

/** Lets the user choose a client's tags, and gives them. Those of a saved client are stored at once. */
export async function editClientTags(
  client: Pick<ClientVO, 'id' | 'clientTagRelationVOList'>,
): Promise<TagRelation[] | undefined> {
  if (client.id && !checkRight('clientEdit')) return undefined
  const form = client.clientTagRelationVOList ?? client
  const selected = client.clientTagRelationVOList?.map(toTag) ?? []
  const chosen = await pickClientTags({ selected })
  if (!chosen) return undefined
  const tags = client.id ? await withSpinner(withTheirs(form, client.id, selected, chosen)) : chosen
  if (client.id) {
    await withSpinner(updateClientTagRelation(client.id, tags))
    toastShow('修改成功')
  }
  return tags.map(({ id, name }) => ({ tagId: id, name }))
}
