import { getClientItems } from '@/domain/goods/api/clientItems'
import { chooseMany } from '@/foundation/widgets'

interface Named {
  id: number
  name: string
}

const namesOf = (chosen: readonly Named[]) => chosen.map(({ name }) => name).join('、') || '全部'

export const clientItemsFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '客户分类',
    text: namesOf,
    pick: (current: readonly Named[] = []) =>
      chooseMany<Named>({
        title: '选择客户分类',
        allText: '全部',
        items: () => getClientItems(),
        key: ({ id }) => id,
        text: ({ name }) => name,
        selected: current.map(({ id }) => id),
      }),
  }) as const
