/*
 * Offers a filtered, paged list of clients to tick as recipients and gives back whole clients, not
 * just keys. Ticks hold keys only; `known` maps each key to its client and grows with each page
 * loaded, so a choice survives a change of filters. Clients texted lately are hidden on this side,
 * by comparing each page with a set of recent numbers.
 */
import { shownNumber } from '@/foundation/core/text/phoneNumbers'
import { ref } from 'vue'
import { useFilters, usePagedList, useTickedIds } from '@/foundation/widgets'
import type { ClientItem } from '@/domain/goods/types'
import { clientItemFilter } from '@/features/clients/pickers/clientFilter'
import { getClientPage, getRecentPhones } from '../../campaignApi'
import type { ChosenClient } from '../../types'
import { isSupported } from './useRecipients'

interface RecipientFilters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  memberShop?: number
  /** Hides those who had a message within so many days. */
  dayNum?: number
}

/** Whoever was texted lately, read once for each number of days. */
function useRecentPhones() {
  // Holds promises, not results, so pages loaded at the same time share one request.
  const phones = new Map<number, Promise<ReadonlySet<string>>>()

  return function recentPhones(dayNum: number | undefined): Promise<ReadonlySet<string>> {
    // No days chosen means nobody is hidden, and no request is made.
    if (!dayNum) return Promise.resolve(new Set<string>())
    const known = phones.get(dayNum)
    if (known) return known
    const asked = getRecentPhones(dayNum).then((numbers) => new Set(numbers))
    phones.set(dayNum, asked)
    // A failed request is forgotten, so the next load asks again. Whoever waits for `asked` still
    // gets the error.
    asked.catch(() => phones.delete(dayNum))
    return asked
  }
}

/** Whoever came without an id is known by the number that gets the message. */
const keyOf = ({ id, cellphone }: ChosenClient) => id ?? shownNumber(cellphone)

export function useRecipientPicker(chosen: readonly ChosenClient[]) {
  const clientName = ref('')
  const filters = useFilters<RecipientFilters>(
    () => ({}),
    () => [
      clientItemFilter('clientItem'),
      {
        kind: 'chips',
        key: 'memberShop',
        label: '商城会员',
        options: [
          { value: undefined, text: '全部' },
          { value: 1, text: '是' },
          { value: 0, text: '否' },
        ],
      },
      {
        kind: 'chips',
        key: 'dayNum',
        label: '不显示近期已发过短信的客户',
        options: [3, 7, 15, 30].map((value) => ({ value, text: `${value}天内` })),
      },
    ],
  )
  const recentPhones = useRecentPhones()
  // Filled with the earlier choice at the start, as those clients may not turn up on a loaded
  // page.
  const known = new Map(chosen.map((client) => [keyOf(client), client]))

  const list = usePagedList({
    query: () => {
      const { clientItem, memberShop, dayNum } = filters.values.value
      return {
        clientName: clientName.value,
        clientItem: clientItem?.id ?? ('' as const),
        isShopMember: memberShop ?? ('' as const),
        dayNum,
      }
    },
    // `dayNum` is split off here, since the client request does not take it.
    async load(page, { dayNum, ...query }) {
      const [found, recent] = await Promise.all([getClientPage(page, query), recentPhones(dayNum)])
      // Remembered before the filter below, so a ticked client who is then hidden can still be
      // given back.
      for (const client of found.rows) known.set(keyOf(client), client)
      // Other fields of the page, such as its total, are passed on unchanged, so a page can show
      // fewer rows than were found.
      return {
        ...found,
        rows: found.rows.filter(({ cellphone }) => !recent.has(shownNumber(cellphone))),
      }
    },
    // A client with neither id nor number has no key of its own, and an empty one is passed on as
    // undefined.
    key: (client) => keyOf(client) || undefined,
  })
  const ticks = useTickedIds(list, { id: keyOf, mayTick: isSupported })
  // Ticks the earlier choice by the same keys as the rows, so those clients show as ticked when
  // their page loads.
  ticks.set(chosen.map(keyOf))

  return {
    clientName,
    filters,
    list,
    ticks: {
      ...ticks,
      /** Each message is paid for, so "all" are those in sight, and nobody who was chosen before. */
      toggleAll: () =>
        ticks.set(ticks.isAll.value ? [] : list.rows.value.filter(isSupported).map(keyOf)),
    },
    // Keys are turned back into clients. One without a known client gives an empty list, which
    // `flatMap` drops.
    chosenClients: () => ticks.selected.value.flatMap((key) => known.get(key) ?? []),
  }
}
