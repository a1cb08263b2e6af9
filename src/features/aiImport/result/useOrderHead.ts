import { ref, shallowRef } from 'vue'
import { pickAccountItem } from '@/domain/accounts/pickers'
import { pickStorehouse } from '@/domain/company/pickers/stores'
import type { Storehouse } from '@/domain/company/types'
import { lastChoicesOf } from '@/domain/documents/editor/lastChoices'
import { searchSuppliers } from '@/features/suppliers/api'
import { getLastSupplier } from '@/features/suppliers/orderSupplier'
import { pickSupplier } from '@/features/suppliers/pickers/suppliers'
import type { SupplierChoice } from '@/features/suppliers/types'
import type { ThirdPartyImport } from '../types'

const lastPurchase = lastChoicesOf('purchaseList')

/** Only a supplier of this very name is the one on the paper. */
async function findByName(name: string): Promise<SupplierChoice | undefined> {
  const { rows } = await searchSuppliers(1, name, true)
  return rows.find(({ text }) => text === name)
}

/** From whom and whereto the goods of a paper come, and what they cost beside their prices. */
export function useOrderHead(paper: ThirdPartyImport, storehouses: readonly Storehouse[]) {
  const supplier = shallowRef<SupplierChoice>()
  const depot = shallowRef(lastPurchase.getLastDepot(storehouses))
  const orderRemark = ref(paper.orderRemark)
  const otherAmount = ref<number>()
  const otherAccountItem = shallowRef<{ id: number; name: string }>()
  /** What is let off, as she types it. */
  const letOff = ref<number>()

  /** What the paper said when it was last read. What she has entered since is hers. */
  let lastRead = { ...paper }

  /** A choice that she makes meanwhile stands, and so does an earlier one where none is found. */
  async function findSupplier(): Promise<void> {
    const { supplierName } = paper
    const before = supplier.value
    const named = supplierName ? await findByName(supplierName).catch(() => undefined) : undefined
    const found = named ?? (await getLastSupplier(lastPurchase))
    if (supplier.value === before) supplier.value = found ?? before
  }

  async function chooseSupplier(): Promise<void> {
    const options = { forOrder: true, selectedId: supplier.value?.id }
    supplier.value = (await pickSupplier(options)) ?? supplier.value
  }

  async function chooseDepot(): Promise<void> {
    depot.value = (await pickStorehouse({ selectedId: depot.value?.id })) ?? depot.value
  }

  async function chooseAccountItem(): Promise<void> {
    const options = { selectedId: otherAccountItem.value?.id }
    otherAccountItem.value = (await pickAccountItem(options)) ?? otherAccountItem.value
  }

  return {
    supplier,
    depot,
    orderRemark,
    otherAmount,
    otherAccountItem,
    letOff,
    findSupplier,
    chooseSupplier,
    chooseDepot,
    chooseAccountItem,
    /** The paper was read again by other rules, which may find another supplier or remark on it. */
    async readPaper(): Promise<void> {
      const before = lastRead
      lastRead = { ...paper }
      if (paper.orderRemark !== before.orderRemark) orderRemark.value = paper.orderRemark
      if (paper.supplierName !== before.supplierName) await findSupplier()
    },
  }
}

export type OrderHead = ReturnType<typeof useOrderHead>
