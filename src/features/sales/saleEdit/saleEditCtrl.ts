/*
 * Assembles the sale editor from its parts and returns what the screen works with. The order parts
 * come first because all later steps take them; the backup handling comes next, since the save
 * flow needs it, and the leave question needs both. The result is the order parts plus the save
 * flow and the menu.
 */
import { showMenu } from '@/foundation/widgets'
import type { BackupPlace } from '@/domain/documents/editor/backup'
import { useLeaveQuestion } from '@/domain/documents/editor/useLeaveQuestion'
import { useSaveFlow } from '@/domain/documents/editor/useSaveFlow'
import { useFastPayment } from '@/domain/documents/online/useFastPayment'
import { useQuotationMaker } from '../useQuotationMaker'
import { useUnsavedOrder } from '../editing/useUnsavedOrder'
import type { SaleOpening } from './types'
import { useOrderParts } from './useOrderParts'
import { saleMenuItems } from './saleMenu'
import { useSaleSaveSteps } from './saveSteps'

export function useSaleEditor(opening: SaleOpening, place: BackupPlace) {
  const order = useOrderParts(opening)
  const unsaved = useUnsavedOrder(order, place)
  const save = useSaveFlow(order, unsaved, useSaleSaveSteps(order))
  useLeaveQuestion(order, unsaved, save)
  useFastPayment({ ...order, save })

  const makeQuotation = useQuotationMaker()
  // The items are built at each tap, so conditions and amounts are those of that moment.
  const openMenu = (tap: Event) =>
    showMenu(tap, saleMenuItems({ ...order, save, makeQuotation }, unsaved))

  return { ...order, save, openMenu }
}

export type SaleEditor = ReturnType<typeof useSaleEditor>
