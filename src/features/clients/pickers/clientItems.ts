import { checkRight } from '@/foundation/platform'
import { chooseMany } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'
import type { ClientItem } from '@/domain/goods/types'

/** Answers the categories that something is for. None stands for all of them. */
export async function pickClientItems(selected: readonly Pick<ClientItem, 'id'>[] = []) {
  if (!checkRight('clientItemView', { toast: '无客户分类查看权限,请联系管理员' })) return undefined
  return chooseMany<ClientItem>({
    title: '选择分类',
    allText: '全部',
    items: () => getClientItems(),
    key: (item) => item.id,
    text: (item) => item.name,
    selected: selected.map(({ id }) => id),
    emptyText: '还没有客户分类',
  })
}
