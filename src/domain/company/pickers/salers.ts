import type { Saler } from '../types'
import { chooseOne } from '@/foundation/widgets'
import { getSalers } from '../api'

interface SalerPicker {
  selectedId?: number | null
  /** For staff in another role, such as "选择制单人". */
  title?: string
  /** Entries before the staff, such as "未归属" in a filter. */
  first?: Saler[]
  isSearchParam?: boolean
}

export const pickSaler = ({
  selectedId,
  title = '选择销售员',
  first = [],
  isSearchParam,
}: SalerPicker = {}) =>
  chooseOne({
    title,
    items: async () => [...first, ...(await getSalers({ isSearchParam }))],
    key: (saler) => saler.val,
    text: (saler) => saler.text,
    selected: selectedId,
    searchable: true,
  })
