/*
 * Lets the user set category, brand and shelf life on the draft item it is given. Every choice
 * replaces the item with a changed copy, so watchers of the ref are told.
 */
import { type Ref, ref, watch } from 'vue'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { shownSpan } from '@/domain/goods/rules/stock/timeSpans'
import type { EntryChoice } from '@/foundation/widgets'
import { goodsShelfLifeChange } from '../rules/goodsRecords'
import type { Figure, ImportItem } from '../types'

/**
 * Stands in where the item has no shelf life unit yet.
 */
const MONTHS = 3

/** What only match rules find of new goods: their category, brand and shelf life. */
export function useItemDetails(item: Ref<ImportItem>) {
  const take = (changes: Partial<ImportItem>) => (item.value = { ...item.value, ...changes })

  async function chooseCategory(): Promise<void> {
    const chosen = await pickCategory({ selectedId: item.value.categoryId })
    // Undefined means the picker was left, so the old category stays. An empty choice goes on and
    // clears both id and name.
    if (chosen === undefined) return
    take({ categoryId: chosen?.id, categoryName: chosen?.name ?? '' })
  }

  async function chooseBrand(): Promise<void> {
    const chosen: EntryChoice<{ id: number; name: string }> = await pickBrand({
      selectedId: item.value.blandId,
    })
    if (chosen === undefined) return
    take({ blandId: chosen?.id, blandName: chosen?.name ?? '' })
  }

  // The field counts in hours, and the goods item in its own unit.
  const shelfLifeType = ref(item.value.shelfLifeType ?? MONTHS)
  // Converted once, at setup; later changes of the item from elsewhere do not reach this field.
  const shelfLifeHours = ref<Figure | null>(
    goodsShelfLifeChange(item.value.shelfLife, shelfLifeType.value),
  )
  // Runs on changes only, so merely opening the editor writes nothing. Changing just the unit also
  // writes, with the same hours expressed in the new unit, and a cleared field is stored as an
  // empty text.
  watch([shelfLifeHours, shelfLifeType], ([hours, type]) =>
    take({ shelfLife: shownSpan(hours, type) ?? '', shelfLifeType: type }),
  )

  return { chooseCategory, chooseBrand, shelfLifeHours, shelfLifeType }
}
