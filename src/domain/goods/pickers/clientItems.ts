import { defineWindow, checkRight } from '@/foundation/platform'
import { chooseEntry, chooseOne, showMenu } from '@/foundation/widgets'
import { clientItems, getClientItems } from '../api/clientItems'
import { openClientItem } from '../clientItems/openClientItem'
import type { ClientItem } from '../types'

const openSettings = defineWindow(() => import('../clientItems/ClientItemSettings.vue'))

export const pickClientItem = ({ selectedId }: { selectedId?: number } = {}) =>
  chooseEntry(clientItems, {
    selectedId,
    form: (clientItem) => openClientItem({ clientItem }),
    open: (shared) =>
      chooseOne({
        ...shared,
        items: () => getClientItems(),
        note: ({ priceStatus }) => (priceStatus ? '使用类型价格' : undefined),
      }),
  })

/** The menu that narrows a list of clients to one category, or to none for all. */
export async function showClientItemMenu(
  tap: Event,
  selectedId: number | undefined,
  choose: (item?: ClientItem) => unknown,
): Promise<void> {
  // An event forgets its element once it has been handled.
  const button = tap.currentTarget instanceof Element ? tap.currentTarget : tap
  const entry = (item?: ClientItem) => ({
    text: item?.name ?? '全部分类',
    checked: item?.id === selectedId,
    run: () => choose(item),
  })
  await showMenu(button, [entry(), ...(await getClientItems()).map(entry)])
}

/** The categories with their price switches. A change sets the mark `clientItems`. */
export async function showClientItemSettings(): Promise<void> {
  if (checkRight(clientItems.right)) await openSettings()
}
