import { unlessFailed } from '@/foundation/core/http'
import { useLoad, useScreen } from '@/foundation/platform'
import { findStoreName, getStaffNames } from '@/domain/company/api'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { getAllTags } from './tags/api'
import type { ClientOption, ClientVO } from './types'

// The back end names what a client refers to by id. A name that cannot be read is left out.

/** The salesperson, who may work in another shop by now, and the store that she belongs to. */
export async function getOwnerNames({ userId, storeId }: Pick<ClientVO, 'userId' | 'storeId'>) {
  const [staff, storeName] = await Promise.all([
    userId ? getStaffNames() : undefined,
    typeof storeId === 'number' ? unlessFailed(findStoreName(storeId)) : undefined,
  ])
  return { salerName: staff?.get(userId), storeName }
}

export interface ClientNames {
  category?: string
  tags: string[]
}

/** For a list of clients: what the category and the tags of a row are called. */
export function useClientNames() {
  const tags = useLoad(() => getAllTags())
  const categories = useLoad(() => getClientItems())
  const screen = useScreen()
  screen.onStale('clients', tags.reload)
  screen.onStale('clientItems', categories.reload)

  return (row: Pick<ClientOption, 'clientItem' | 'clientTagIds'>): ClientNames => ({
    category: categories.data.value?.find(({ id }) => id === row.clientItem)?.name,
    tags: (row.clientTagIds ?? []).flatMap(
      (id) => tags.data.value?.find((tag) => tag.id === id)?.name ?? [],
    ),
  })
}
