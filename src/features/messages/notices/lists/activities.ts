/*
 * Lets the user tick the flash sales, discounts or coupons that a notice is to tell of. Each
 * source loads its pages and brings the rows into one common shape, from which the entries of the
 * window are made. The window answers with ids alone, so the loaded rows are also remembered in a
 * map, from which the ids become whole activities again.
 */
import { DATE, type DateLike, dateFormat } from '@/foundation/core/time/dates'
import { type ListPage, usePagedList } from '@/foundation/widgets'
import { getCoupons } from '@/features/marketing/coupons/api'
import { CouponStatus } from '@/features/marketing/coupons/types'
import { getDiscounts } from '@/features/marketing/discounts/api'
import { getFlashSales } from '@/features/marketing/flashSales/api'
import type { ChosenActivity } from '../../rules/notices'
import { type Entry, tickEntries } from './entryList'

interface Choosable extends Omit<ChosenActivity, 'activityId'> {
  /**
   * May be missing in a row. Such a row is shown, but is not remembered as a choice.
   */
  activityId?: number
  begin?: DateLike
  end?: DateLike
}

interface Source {
  title: string
  /**
   * Passed on to the window, so that only one entry can be ticked.
   */
  single?: boolean
  load: (page: number) => Promise<{ rows: Choosable[]; total: number }>
}

const RUNNING = 3
const ALL_STATES = 0
/** Online or running: it can still be bought in. */
const OFFERED = [2, 3]

const SOURCES = {
  flashSale: {
    title: '选择秒杀活动',
    async load(page) {
      const { rows, total } = await getFlashSales(page, ALL_STATES)
      // The request covers all states, so the choice is made here. A sale without an end counts as
      // endless, and one in state 3 whose end passed a minute ago is left out.
      const offered = rows.filter(
        ({ state, endTime = Infinity }) => OFFERED.includes(state ?? 0) && endTime > Date.now(),
      )
      return {
        total,
        rows: offered.map(({ id, name, beginTime, endTime }) => ({
          activityId: id,
          activityName: name,
          begin: beginTime,
          end: endTime,
        })),
      }
    },
  },
  discount: {
    title: '选择限时折扣',
    single: true,
    async load(page) {
      const { rows, total } = await getDiscounts(page, RUNNING)
      return {
        total,
        rows: rows.map(({ id, activityName, validBegin, validEnd }) => ({
          activityId: id,
          activityName,
          begin: validBegin,
          end: validEnd,
        })),
      }
    },
  },
  coupon: {
    title: '选择优惠券',
    async load(page) {
      const { rows, total } = await getCoupons(page, CouponStatus.running)
      return {
        total,
        rows: rows.map((coupon) => ({
          activityId: coupon.id,
          activityName: coupon.couponName || coupon.activityName || '',
          allMemberItem: coupon.allMemberItem,
          begin: coupon.validBegin,
          end: coupon.validEnd,
        })),
      }
    },
  },
} satisfies Record<string, Source>

/**
 * Follows the keys of the table, which `satisfies` keeps exact. A new source extends this type by
 * itself.
 */
export type ActivityType = keyof typeof SOURCES

/** Answers the activities that a notice is to tell of. */
export async function pickActivities(
  type: ActivityType,
  chosen: readonly ChosenActivity[],
): Promise<ChosenActivity[] | undefined> {
  // Widened to `Source`, because not every entry of the table has a `single`.
  const { title, load, single }: Source = SOURCES[type]
  // Starts with the present choice, as a chosen activity may be on a page that is never loaded and
  // would otherwise be lost from the answer.
  const known = new Map(chosen.map((activity) => [activity.activityId, activity]))

  async function loadEntries(page: number): Promise<ListPage<Entry>> {
    const { rows, total } = await load(page)
    for (const { activityId, activityName, allMemberItem } of rows) {
      // A loaded row takes the place of the one remembered under its id, so the answer carries the
      // name and flag just read.
      if (activityId) known.set(activityId, { activityId, activityName, allMemberItem })
    }
    const day = (time?: DateLike) => dateFormat(time, DATE)
    return {
      total,
      rows: rows.map(({ activityId, activityName, begin, end }) => ({
        id: activityId,
        title: activityName,
        note: `${day(begin)} 至 ${day(end)}`,
      })),
    }
  }

  const ids = await tickEntries({
    title,
    single,
    selected: chosen.map(({ activityId }) => activityId),
    use: () => ({
      list: usePagedList({ load: loadEntries, key: ({ id }) => id }),
      emptyText: '没有进行中的活动',
    }),
  })
  // The map has numbers as keys, so 7 and "7" both find activity 7. An id that is not known drops
  // out, and a missing answer stays undefined.
  return ids?.flatMap((id) => known.get(Number(id)) ?? [])
}
