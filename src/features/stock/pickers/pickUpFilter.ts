import { setting } from '@/domain/company/settings'
import { type HalfDay, halfDayText, pickHalfDay } from '@/foundation/widgets'

/** An end of the window in which goods are fetched, for shops that note that time. */
export const pickUpFilter = <Key extends string>(key: Key, label: string) =>
  setting('isShowPickUpTime') &&
  ({
    kind: 'picker',
    key,
    label,
    pick: (current?: HalfDay) => pickHalfDay({ title: label, ...current }),
    text: (half: HalfDay) => halfDayText(half),
  } as const)
