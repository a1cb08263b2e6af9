import type { Area } from '../../frame/area'
import { mountDrawings } from './drawings'
import { sampleBarcodes } from './sampleBarcodes'
import { goodsSchema } from './schema'
import { furnishCatalogue, seedGoods } from './seed'

/** The tables and the goods that every other area stands on. */
export const catalogueArea: Area = {
  schema: goodsSchema,
  resets: [
    {
      businessRecord: ['serialNoRemarks'],
      goods: ['spus', 'brands', 'categories', 'specs', 'storageLocations', 'issuedGoodsSns'],
    },
  ],
  settings: {
    skuEnable: 1,
    snlistEnable: 1,
    goodsBatchEnable: 1,
    allowSameSkuBarcode: 0,
    'goodsSngennerator.enable': 1,
    'goodsSngennerator.prefix': 'SP',
    'goodsSngennerator.length': 5,
    warnNumberLow: 10,
    warnNumberTop: 1000,
  },
  furnish: furnishCatalogue,
  seed: seedGoods,
  sampleCodes: sampleBarcodes,
  mount: mountDrawings,
}
