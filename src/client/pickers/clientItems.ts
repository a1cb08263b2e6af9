/*
 * Lets the user pick a client category or manage the categories. Picking combines a list, the edit
 * form and the shared entry settings; managing opens a window of its own.
 */
import { defineWindow } from '@/platform'
import { checkRight } from '@/startup/navigation/functionTaps'
import { chooseEntry, chooseOne } from '@/widgets'
import { clientItems, getClientItems } from '../clientItemApi'
import { openClientItem } from '../clientItems/openClientItem'

const openSettings = defineWindow(() => import('../clientItems/ClientItemSettings.vue'))

export const pickClientItem = ({ selectedId }: { selectedId?: number } = {}) =>
  chooseEntry(clientItems, {
    selectedId,
    form: (clientItem) => openClientItem({ clientItem }),
    open: (shared) =>
      chooseOne({
        ...shared,
        // The wrapper keeps any arguments of the caller away from `getClientItems`.
        items: () => getClientItems(),
        note: ({ priceStatus }) => (priceStatus ? '使用类型价格' : undefined),
      }),
  })

/** The categories with their price switches. A change sets the mark `refreshClientItemFlag`. */
export async function manageClientItems(): Promise<void> {
  // Without the right nothing opens, and the promise still resolves.
  if (checkRight(clientItems.right)) await openSettings()
}
