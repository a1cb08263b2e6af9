import { getUserAccResource } from '@/foundation/core/appContext'
import { go } from '@/foundation/platform'
import { choosePaged } from '@/foundation/widgets'
import { searchSuppliers, toSupplierChoice } from '../api'
import type { Supplier, SupplierChoice } from '../types'

interface SupplierPick {
  /** Disabled suppliers are left out. */
  forOrder?: boolean
  selectedId?: number
}

/** Left unsaved, the editor gives no answer, and the picker is there again as it was. */
const addSupplier = (name: string) =>
  new Promise<Supplier>((onSaved, fail) => {
    go('eventmenu.supplierEdit', { ...(name && { name }), onSaved }).catch(fail)
  }).then(toSupplierChoice)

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
    add: getUserAccResource('purchase') ? addSupplier : undefined,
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
