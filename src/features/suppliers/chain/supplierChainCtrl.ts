/*
 * Keeps the link of one supplier for his screen: loads it, opens the window that makes it, removes
 * it and opens the linked shop. Both bind and unbind end by loading the chain again, so what is
 * shown comes from the back end and not from a guess about the outcome.
 */
import { reactive } from 'vue'
import { splitCellphone } from '@/foundation/core/places/diallingCodes'
import { defineWindow, showConfirm, toastShow, useLoad, withSpinner } from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { getShopAddress } from '@/foundation/services/sharing/shopLinks'
import type { Supplier } from '../types'
import { deleteSupplierChain, getSupplierChain } from './api'

const openBindingWindow = defineWindow(() => import('./BindingWindow.vue'))

export function useSupplierChain(supplier: () => Supplier) {
  const chain = useLoad(() => getSupplierChain(supplier().id))
  // It lives here and not in the window, which gets this same object and writes what is typed into
  // it.
  const mobile = reactive({ prefix: '', number: '' })

  async function bind() {
    // The number of an existing link goes before the one in the supplier's record.
    const known = chain.data.value?.supplierCellphone || supplier().cellphone
    if (!mobile.number) Object.assign(mobile, splitCellphone(known))
    await openBindingWindow({ supplierId: supplier().id, mobile })
    // Also when the window was given up: a link whose answer was lost may have been made.
    await chain.reload()
  }

  async function unbind(chainId: number) {
    const options = { buttons: ['取消', '解绑'], danger: true } as const
    if (!(await showConfirm('确定解除与该供应商帐号的绑定？', options))) return
    // The reload follows a success and a failure alike, and the spinner lasts until it is over. A
    // failed deletion is still thrown, so the toast below is not reached.
    await withSpinner(deleteSupplierChain(chainId).finally(chain.reload))
    toastShow('解绑成功', { duration: 'short' })
  }

  const openShop = (supplierCid: number) => openLink(getShopAddress(supplierCid), true)

  return { chain, bind, unbind, openShop }
}
