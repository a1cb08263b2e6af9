import { ref } from 'vue'
import { useFilters, usePagedList, useTickedIds } from '@/foundation/widgets'
import type { ClientItem } from '@/domain/goods/types'
import { clientItemFilter } from '@/features/clients/pickers/clientFilter'
import type { SmsClient } from '@/features/clients/pickers/smsClients'
import { getClientPage, getRecentPhones } from '../../campaignApi'
import { isSupported } from './useRecipients'

interface RecipientFilters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  memberShop?: number
  /** Hides those who had a message within so many days. */
  dayNum?: number
}

/** Whoever was texted lately, read once for each number of days. */
function useRecentPhones() {
  const phones = new Map<number, Promise<ReadonlySet<string>>>()

  return function recentPhones(dayNum: number | undefined): Promise<ReadonlySet<string>> {
    if (!dayNum) return Promise.resolve(new Set<string>())
    const known = phones.get(dayNum)
    if (known) return known
    const asked = getRecentPhones(dayNum).then((numbers) => new Set(numbers))
    phones.set(dayNum, asked)
    asked.catch(() => phones.delete(dayNum))
    return asked
  }
}

export function useRecipientPicker(chosen: readonly SmsClient[]) {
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
  const known = new Map(chosen.map((client) => [client.id, client]))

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
    async load(page, { dayNum, ...query }) {
      const [found, recent] = await Promise.all([getClientPage(page, query), recentPhones(dayNum)])
      for (const client of found.rows) known.set(client.id, client)
      return { ...found, rows: found.rows.filter(({ cellphone }) => !recent.has(cellphone)) }
    },
    key: ({ id }) => id,
  })
  const ticks = useTickedIds(list, { id: ({ id }) => id, mayTick: isSupported })
  ticks.set(chosen.map(({ id }) => id))

  return {
    clientName,
    filters,
    list,
    ticks,
    chosenClients: () => ticks.selected.value.flatMap((id) => known.get(id) ?? []),
  }
}
