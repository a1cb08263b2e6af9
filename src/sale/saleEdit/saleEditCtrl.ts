/*
 * Assembles the sale editor from an opened order. The steps run in a fixed sequence, because each
 * takes the results of earlier ones.
 */
import { useOrderParts } from './useOrderParts'
import type { Opening } from './types'
import type { Keeping } from './useOpening'
import { useOrderMenu } from './useOrderMenu'
import { useOrderSave } from './useOrderSave'
import { useUnsavedOrder } from './useUnsavedOrder'

export function useSaleEditor(opening: Opening, keeping: Keeping) {
  const order = useOrderParts(opening)
  const unsaved = useUnsavedOrder(order, keeping)
  const save = useOrderSave(order, unsaved, keeping)
  const menu = useOrderMenu(order, unsaved, save)
  // The unsaved state is not handed out itself; it serves saving and the menu.
  return { ...order, save, menu }
}

export type SaleEditor = ReturnType<typeof useSaleEditor>
