/*
 * Builds what the lists of sent messages and of planned campaigns share in filtering: the usual
 * period, the form its bounds take in a query, and the filter fields. The fields depend on the
 * service's document and on the draft, because the categories on offer follow the module picked in
 * it. Without a document, the period is the one field left.
 */
import { getDayEnd, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { showAlert } from '@/foundation/platform'
import { chooseOne, type FilterField, type Period } from '@/foundation/widgets'
import type { BillQuery } from '../campaignApi'
import type { SmsCategory, SmsDocument, SmsModule } from '../types'

export interface BillFilters {
  period: Period
  modalItem?: SmsModule
  categoryItem?: SmsCategory
}

/**
 * Counted back from today. On the 20th, the usual period begins at the last second of the 12th, so
 * it covers the 13th to the 20th in full.
 */
const DAYS = 8

/** From the last second of the day eight days ago to the last second of today. */
export const usualPeriod = (): Period => ({
  begin: getDayEnd(getOffsetDayBegin(Date.now(), -DAYS)).setMilliseconds(0),
  end: getDayEnd(Date.now()).setMilliseconds(0),
})

/** The ends go as ISO texts until the user has picked a period, and then as milliseconds. */
export function periodBounds({ begin, end }: Period): Pick<BillQuery, 'beginTime' | 'endTime'> {
  // Both ends are numbers cut to whole seconds, so a period filled in earlier the same day still
  // compares equal here.
  const usual = usualPeriod()
  // Moving one end is enough for both to go as milliseconds.
  if (begin !== usual.begin || end !== usual.end) return { beginTime: begin, endTime: end }
  return { beginTime: new Date(begin).toISOString(), endTime: new Date(end).toISOString() }
}

/**
 * Asks again until an open item is picked or the picker gives nothing. An item that is not open
 * brings an alert, and the picker returns with the same earlier selection.
 */
async function chooseOpen<Choice extends { id: number; name: string; isOpen: boolean }>(
  title: string,
  items: readonly Choice[],
  selected?: Choice,
): Promise<Choice | undefined> {
  const chosen = await chooseOne({
    title,
    items,
    selected: selected?.id,
    key: ({ id }) => id,
    text: ({ name }) => name,
  })
  if (!chosen || chosen.isOpen) return chosen
  await showAlert('暂未开通，敬请期待')
  return chooseOpen(title, items, selected)
}

/**
 * The category list runs parallel to the module list, so a module's position finds its groups,
 * which are flattened into one list. A position outside the list gives no categories.
 */
const categoriesAt = ({ module }: SmsDocument, index: number) =>
  (module.smsCategoryList[index] ?? []).flatMap(({ lists }) => lists)

/** What both kinds of record can be narrowed by. Plans are campaigns, which the last module holds. */
export function billFields<Filters extends BillFilters>(
  document: SmsDocument | undefined,
  { modalItem }: Filters,
  { ofCampaigns = false } = {},
): FilterField<BillFilters>[] {
  const modules = document?.module.smsModalList ?? []
  // With four modules, campaigns sit at position 3. When no module is picked, findIndex gives -1,
  // no categories are found and the category field is left out.
  const position = ofCampaigns
    ? modules.length - 1
    : modules.findIndex(({ id }) => id === modalItem?.id)
  const categories = document ? categoriesAt(document, position) : []
  return [
    { kind: 'period', key: 'period', label: '发送时间' },
    ...(document && !ofCampaigns
      ? [
          {
            kind: 'picker' as const,
            key: 'modalItem' as const,
            label: '短信模块',
            pick: (current?: SmsModule) => chooseOpen('短信模块', modules, current),
            text: ({ name }: SmsModule) => name,
          },
        ]
      : []),
    ...(categories.length > 0
      ? [
          {
            kind: 'picker' as const,
            key: 'categoryItem' as const,
            label: '发送场景',
            pick: (current?: SmsCategory) => chooseOpen('发送场景', categories, current),
            text: ({ name }: SmsCategory) => name,
          },
        ]
      : []),
  ]
}
