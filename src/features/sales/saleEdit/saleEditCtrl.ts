import type { BackupPlace } from './backup'
import type { Opening } from './types'
import { useOrderMenu } from './useOrderMenu'
import { useOrderParts } from './useOrderParts'
import { useOrderSave } from './useOrderSave'
import { useUnsavedOrder } from './useUnsavedOrder'

export function useSaleEditor(opening: Opening, place: BackupPlace) {
  const order = useOrderParts(opening)
  const unsaved = useUnsavedOrder(order, place)
  const save = useOrderSave(order, unsaved, place)
  const menu = useOrderMenu(order, unsaved, save)
  return { ...order, save, menu }
}

export type SaleEditor = ReturnType<typeof useSaleEditor>
