import { getClientItems } from '@/domain/goods/api/clientItems'
import { getTagsToChoose } from '@/features/clients/tagApi'
import { chooseOne } from '@/foundation/widgets'

interface Named {
  id: number
  name: string
}

const choiceAmong = <Key extends string>(key: Key, label: string, items: () => Promise<Named[]>) =>
  ({
    kind: 'picker',
    key,
    label,
    pick: (current?: Named) =>
      chooseOne<Named>({
        title: `选择${label}`,
        items,
        key: ({ id }) => id,
        text: ({ name }) => name,
        selected: current?.id,
      }),
    text: ({ name }: Named) => name,
  }) as const

export const clientItemFilter = <Key extends string>(key: Key) =>
  choiceAmong(key, '客户分类', () => getClientItems())

export const clientTagFilter = <Key extends string>(key: Key) =>
  choiceAmong(key, '客户标签', getTagsToChoose)
