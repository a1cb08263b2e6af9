/*
 * Fills in storage locations by `goodsSn`: directly for a single item, or with one lookup for all
 * SKUs that is then read for each.
 */
import { getGoodsStorages, getSkuStorages } from '../../locationApi'
import type { EditorPart } from '../editor'

export const locationsPart: EditorPart = {
  async load({ multSpecIsOpen, single, selectedSpecList: skus }) {
    if (!multSpecIsOpen) {
      single.storageLocationList = await getGoodsStorages(single.goodsSn)
      return
    }
    const locationsOf = await getSkuStorages(skus.map((sku) => sku.goodsSn))
    for (const sku of skus) sku.storageLocationList = locationsOf(sku.goodsSn)
  },
}
