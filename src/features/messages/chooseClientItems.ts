import { chooseMany } from '@/foundation/widgets'
import { getClientItems } from '@/domain/goods/api/clientItems'

/** Answers the ids of the ticked categories. None means none here, and never all. */
export async function chooseClientItems(
  selected: readonly number[],
): Promise<number[] | undefined> {
  const chosen = await chooseMany({
    title: '客户分类',
    items: () => getClientItems(),
    key: (item) => item.id,
    text: (item) => item.name,
    selected,
  })
  return chosen?.map(({ id }) => id)
}
