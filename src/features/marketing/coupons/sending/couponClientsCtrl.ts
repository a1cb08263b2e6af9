import { computed, ref, watch } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import { toastShow } from '@/foundation/platform'
import { type RowKey, useFilters, usePagedList, useTicks } from '@/foundation/widgets'
import { clientItemFilter } from '@/features/clients/pickers/clientFilter'
import { clientTagsFilter } from '@/features/clients/pickers/clientFields'
import type { ClientTag } from '@/features/clients/types'
import type { ClientItem } from '@/domain/goods/types'
import { getCouponClients } from '../api'
import type { Coupon, CouponClient, CrowdClient, SendTarget } from '../types'

export interface CouponClientsProps {
  coupon: Coupon
  /** The client categories that may receive the coupon, where not all may. */
  canReceiveClaList?: readonly number[]
  /** They outlast the window. */
  ticked: Map<RowKey, CouponClient>
}

/** How many can still be given; nothing where that is not known. */
const remainingOf = ({ grantCount, receiveCount }: Coupon) =>
  grantCount === undefined || receiveCount === undefined
    ? undefined
    : Math.max(grantCount - receiveCount, 0)

/**
 * The client categories that alone may have the coupon, if there is a limit. Where it is not known
 * whether the coupon is for all, an empty list says that it is.
 */
export const limitOf = ({ allMemberItem }: Coupon, listed?: readonly number[]) =>
  listed?.length || allMemberItem === 0 ? listed : undefined

const mayReceive = (allowed: readonly number[] | undefined, item: number | null | undefined) =>
  !allowed || allowed.includes(item ?? 0)

/** Those of a crowd who may still have the coupon, and no more than there are coupons. */
export function takersAmong(
  crowd: readonly CrowdClient[],
  coupon: Coupon,
  { allowed, holders }: { allowed?: readonly number[]; holders: readonly number[] },
): CrowdClient[] {
  const having = new Set(holders)
  return crowd
    .filter(({ clientId, clientItem }) => mayReceive(allowed, clientItem) && !having.has(clientId))
    .slice(0, remainingOf(coupon))
}

interface Filters {
  clientItem?: Pick<ClientItem, 'id' | 'name'>
  tags: ClientTag[]
}

export function useCouponClients(props: CouponClientsProps) {
  const { coupon, canReceiveClaList } = props
  const remaining = remainingOf(coupon)
  const searchKey = ref('')
  const filters = useFilters<Filters>(
    () => ({ tags: [] }),
    () => [clientItemFilter('clientItem'), clientTagsFilter('tags')],
  )
  const list = usePagedList({
    query: () => ({
      couponId: coupon.id,
      searchKey: searchKey.value,
      clientItem: filters.values.value.clientItem?.id,
      clientTagIds: filters.values.value.tags.map(({ id }) => id),
    }),
    load: getCouponClients,
    key: ({ clientId }) => clientId,
  })
  const ticks = useTicks({ rows: list.rows, key: ({ clientId = '' }) => clientId }, props.ticked)
  const { selected } = ticks
  // Of a crowd it may not have been known who has the coupon, or another category by now.
  watch(list.rows, (rows) =>
    rows.filter((client) => hindranceOf(client) && ticks.has(client)).forEach(ticks.toggle),
  )

  function hindranceOf({ clientId, isReceive, clientItem }: CouponClient): string | undefined {
    if (clientId === undefined) return '客户资料不全，无法发放'
    if (isReceive === 1) return '已领取无法再次发放'
    return mayReceive(canReceiveClaList, clientItem) ? undefined : '该客户不在适用范围'
  }

  function updateClientItemList(client: CouponClient) {
    const hindrance = hindranceOf(client)
    if (hindrance) return toastShow(hindrance)
    if (!ticks.has(client) && selected.value.length >= (remaining ?? Infinity)) {
      return toastShow('已达到最大发送量')
    }
    ticks.toggle(client)
  }

  /** Of the loaded clients, those who can have the coupon, as long as there are any left. */
  function updateAllClientUseList() {
    if (isAll.value) return list.rows.value.filter(ticks.has).forEach(ticks.toggle)
    const wanted = list.rows.value.filter((client) => !ticks.has(client) && !hindranceOf(client))
    const free = Math.max((remaining ?? Infinity) - selected.value.length, 0)
    ticks.add(wanted.slice(0, free))
    if (wanted.length > free) toastShow('已达到最大发送量')
  }

  const takers = computed(() => list.rows.value.filter((client) => !hindranceOf(client)))
  const isAll = computed(() => takers.value.length > 0 && takers.value.every(ticks.has))

  function targets(): SendTarget[] {
    if (selected.value.length === 0) {
      throw new RequestError('refused', { message: '发送优惠券必须选择客户' })
    }
    return selected.value.flatMap(({ clientId, clientName, cellphone }) =>
      clientId === undefined
        ? []
        : { clientId, targetCellphone: usableNumber(cellphone) ?? '', targetName: clientName },
    )
  }

  return {
    searchKey,
    filters,
    list,
    remaining,
    hindranceOf,
    has: ticks.has,
    targets,
    updateClientItemList,
    selection: { selected, isAll, toggleAll: updateAllClientUseList },
  }
}
