import { choosePaged } from '@/foundation/widgets'
import { searchSuppliers } from '../api'
import type { SupplierChoice } from '../types'

interface SupplierPick {
  /** Disabled suppliers are left out. */
  forOrder?: boolean
  selectedId?: number
}

/** Answers the chosen supplier, or nothing when the user closes the window. */
export const pickSupplier = ({ forOrder = false, selectedId }: SupplierPick = {}) =>
  choosePaged<SupplierChoice>({
    title: '选择供应商',
    placeholder: '名称/拼音/电话',
    emptyText: '这里还没有供应商',
    load: (page, keyword) => searchSuppliers(page, keyword, forOrder),
    key: ({ id }) => id,
    text: ({ text }) => text,
    note: ({ discount }) => (discount === 100 ? undefined : `默认折扣 ${discount}%`),
    selected: selectedId,
  })

/** A supplier as the field `key` of a filter panel. */
export const supplierFilter = <Key extends string>(key: Key) =>
  ({
    kind: 'picker',
    key,
    label: '供应商',
    pick: (current?: SupplierChoice) => pickSupplier({ selectedId: current?.id }),
    text: ({ text }: SupplierChoice) => text,
  }) as const
