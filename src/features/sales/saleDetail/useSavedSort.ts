import type { SortedGoods } from '@/domain/documents/detail/useSortedGoods'
import { useScreen } from '@/foundation/platform'
import { updateSaleDtShowOrder } from '../saleList/api'
import type { LinePlace } from '../saleList/types'
import type { OrderGood } from '../types'

/** A receipt lists the lines in their saved order. Gives the step that saves it, which never fails. */
export function useSavedSort({ lines, isSorted }: SortedGoods<OrderGood>) {
  /** What this entry has saved, which the loaded lines do not show. */
  let savedPlaces: LinePlace[] | undefined
  useScreen().onEnter(() => (savedPlaces = undefined))

  return async function saveSortOrder() {
    if (!isSorted.value && !savedPlaces) return
    const versions = new Map(savedPlaces?.map((place) => [place.id, place.optimisticLockVersion]))
    const places = lines.value.map(({ id, optimisticLockVersion }, index) => ({
      id,
      showOrder: index + 1,
      optimisticLockVersion: versions.get(id) ?? optimisticLockVersion,
    }))
    savedPlaces = (await updateSaleDtShowOrder(places)) ?? savedPlaces
  }
}
