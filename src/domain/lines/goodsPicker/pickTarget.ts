import type { NewGoods } from '@/domain/goods/additions'
import type { PictureAsker } from '@/domain/goods/pictureSearch'
import type { BarcodeInfo } from '@/domain/goods/types/barcodeRules'
import type { SelectModel } from '../preferences'
import type { LinePolicy } from '../rules/policy'
import type { GoodsFacts } from '../rules/types'
import type { FoundGoods, GoodsPage, GoodsQuery, SpuSummary } from '../search/types'
import type { WithUnits } from '../stockTexts'

/** One row of a SKU in the picker: a unit with its quantity. */
export interface QuantityControl {
  unitName: string
  /** Nothing while it is not picked. A 0 is shown, for a document in which 0 means something. */
  quantity: number | undefined
  /** How far minus goes; 0 unless given. */
  min?: number
  /** After a tap on plus or minus. */
  set(quantity: number): void
  /** After a tap on the figure. */
  ask(): unknown
  /** Missing in a document without prices. */
  price?: { truePrice: number; price: number; tag?: string }
  /** Takes this row out of the cart. */
  remove?(): void
}

/** What is known of goods that are yet to be made. */
export type SoughtGoods = Partial<Pick<BarcodeInfo, 'goodName' | 'barcode'>>

/** What the picker fills. A document with a line store is one; a count brings its own. */
export interface PickTarget {
  /** Loads a page. Once it has answered, `goodsOf` knows the SKUs of that page. */
  findPage(model: SelectModel, query: GoodsQuery & { page: number }): Promise<GoodsPage>
  /** The party and the warehouse whose prices and stock the pages tell, where they may change. */
  listedFor?(): readonly unknown[]
  goodsOf(goodsSn: string): (GoodsFacts & WithUnits) | undefined
  controlsOf(goodsSn: string): QuantityControl[]
  /** What is picked of all SKUs of a goods item; nothing while none is. */
  quantityOfSpu(spuId: number): number | undefined
  /** The figures beside the first-level categories; goods without one count under -1. A 0 shows. */
  categoryCounts(rootOf: (categoryId: number) => number | undefined): Map<number, number>
  /** After a tap on a row. */
  openSku(goodsSn: string): unknown
  openItem(goods: FoundGoods): unknown
  /** Whether a code from the camera may be searched for. It tells the user why not. */
  takesMore?(): boolean
  /** Given where a code from the camera also adds its goods. */
  takeCode?(code: string): unknown
  /** Given where goods can be found by a photo. */
  pictureAsker?: PictureAsker
  /** Given where new goods can be made from the picker. */
  createGoods?(sought?: SoughtGoods): unknown
  /** Takes goods that were made as the list had none, once she is back. Else the list just shows them. */
  takeNew?(goods: NewGoods): Promise<unknown>
  /** Whose price the row of a goods item shows; none in a document without prices. */
  itemPrice?: keyof SpuSummary['prices']
  formPage?: LinePolicy['formPage']
  /** Why no earlier goods can be listed just now. */
  boughtHint?: string
  /** Given while there is a party whose earlier goods can be listed. */
  boughtTexts?: Pick<LinePolicy['texts'], 'bought' | 'nothingBought' | 'lastBought'>
}
