import type { BarcodeInfo } from '@/domain/goods/types/barcodeRules'
import { drawingUrl } from '../drawings'
import { toEan13 } from '../ean'

/** What the public barcode base knows. The shop sells none of it yet. */
export const PUBLIC_BARCODES = {
  lemonTea: {
    barcode: toEan13('695000000001'),
    goodName: '果然鲜 柠檬红茶',
    spec: '500ml',
    brand: '果然鲜',
    img: drawingUrl('lemon', 1),
    imgList: [drawingUrl('cup-with-straw', 1)],
  },
  /** Of a brand that the shop does not have. */
  cheese: {
    barcode: toEan13('695000000002'),
    goodName: '北牧 奶酪棒',
    spec: '100g',
    brand: '北牧',
    img: drawingUrl('cheese-wedge'),
  },
  vinegar: { barcode: toEan13('695000000003'), goodName: '老灶台 陈醋', spec: '420ml' },
} satisfies Record<string, BarcodeInfo>
