import type { Area, OpenCall, SampleCode } from '../../frame/area'
import { mountDrawings } from './drawings'
import { toEan13 } from './ean'
import { goodsSchema } from './schema'
import { furnishCatalogue, seedGoods } from './seed'
import { GOODS } from './seed/fixedGoods'

const { chips, water } = GOODS

const SAMPLES = [
  { label: `薯片 1${chips.unit}`, code: chips.barCode, isKnown: true },
  { label: `矿泉水 1${water.box.unit}`, code: water.box.barCode, isKnown: true },
  { label: '未知条码', code: toEan13('699999999999'), isKnown: false },
]

/** A piece, a box and a code that no goods has, each for as long as its label is true. */
function sampleBarcodes({ db }: OpenCall): SampleCode[] {
  const isInUse = (code: string) => !!db.get('SELECT 1 FROM goodsUnits WHERE barCode = ?', code)
  return SAMPLES.filter(({ code, isKnown }) => isInUse(code) === isKnown).map(
    ({ label, code }) => ({ label, code }),
  )
}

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
