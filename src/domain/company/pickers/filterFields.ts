import type { ComStoreOption, Saler } from '../types'
import { pickSaler } from './salers'
import { pickComStore, pickStorehouse } from './stores'

// The company's records as fields of a filter panel. `key` is the member of the filters they edit.

type Options<Pick extends (options: never) => unknown> = Omit<
  NonNullable<Parameters<Pick>[0]>,
  'selectedId' | 'title'
>

/** `label` is the role, such as "销售员" or "制单人". Past records may also name who has left. */
export const staffFilter = <Key extends string>(
  key: Key,
  label: string,
  options?: Options<typeof pickSaler>,
) =>
  ({
    kind: 'picker',
    key,
    label,
    pick: (current?: Saler) =>
      pickSaler({
        isSearchParam: true,
        ...options,
        title: `选择${label}`,
        selectedId: current?.val,
      }),
    text: ({ text }: Saler) => text,
  }) as const

export const storehouseFilter = <Key extends string>(
  key: Key,
  { label = '仓库', ...options }: Options<typeof pickStorehouse> & { label?: string } = {},
) =>
  ({
    kind: 'picker',
    key,
    label,
    pick: (current?: { id: number }) => pickStorehouse({ ...options, selectedId: current?.id }),
    text: ({ name }: { name: string }) => name,
  }) as const

export const shopFilter = <Key extends string>(
  key: Key,
  { label = '门店', ...options }: Options<typeof pickComStore> & { label?: string } = {},
) =>
  ({
    kind: 'picker',
    key,
    label,
    pick: (current: ComStoreOption | undefined, clear: () => void) =>
      pickComStore({ ...options, selectedId: current?.val, onSelectedDeleted: clear }),
    text: ({ text }: ComStoreOption) => text,
  }) as const
