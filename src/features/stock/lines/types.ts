import type { PickTarget, SoughtGoods } from '@/domain/lines/goodsPicker/pickTarget'
import type { GoodsFacts, Refusal } from '@/domain/lines/rules/types'
import type { QuantityRules } from '../rules/quantities'

export interface StockUnit {
  unitId: number
  unitName: string
  /** Main units in one of this unit. */
  rate: number
  /** Nothing while it is not entered. In a count, 0 is entered. */
  quantity: number | undefined
  /** Of one of this unit, in a document that shows prices. */
  price?: number
}

/** A SKU in a stock document, with its units: the main one first. */
export interface StockGoods extends GoodsFacts {
  unitList: readonly StockUnit[]
}

/** The quantities of a stock document, as picker, prompt, keypad and unit window see them. */
export interface StockQuantities {
  rules: QuantityRules
  /** The quantity that is typed for goods takes the place of theirs. Otherwise it is added. */
  replacesQuantity?: boolean
  /** Reactive: whatever shows the goods follows their quantities. */
  goodsOf(goodsSn: string): StockGoods | undefined
  /**
   * Takes a quantity that has passed `rules`. The document may still refuse it. `isTyped`: it was
   * entered as it stands, not reached by plus, minus or a scan.
   */
  setQuantity(
    goodsSn: string,
    unitId: number,
    quantity: number,
    isTyped?: boolean,
  ): Refusal | undefined
  /** Before prompt or unit window open: loads the units that are missing, or says why not. */
  prepare?(goodsSn: string): Refusal | undefined | Promise<Refusal | undefined>
}

/** A stock document as the goods picker sees it. */
export interface StockDocument
  extends
    StockQuantities,
    Pick<PickTarget, 'findPage' | 'listedFor' | 'quantityOfSpu' | 'categoryCounts'> {
  /** The numbers of a goods item's SKUs. Once it has answered, `goodsOf` knows them. */
  findSkus(spuId: number): Promise<string[]>
  /** The numbers of the goods that have a quantity, for the list of what is picked. */
  pickedGoods(): readonly string[]
  /** Where only some of them are known at first: gets the others. */
  loadPicked?(): Promise<unknown>
  /** Each unit counts as it was entered. */
  sums(): { goodsCount: number; totalQuantity: number; totalAmount?: number }
  removeGoods(goodsSn: string): unknown
  /** A code from a scanner or the camera, while the picker is open. The next waits for it. */
  takeCode(code: string, readAt?: number): unknown
  /** The window of a goods item's SKUs can give all of them one more or one less. */
  stepsAllSkus?: boolean
  /** It has been deleted from within the picker, which then closes. */
  isGone?(): boolean
  /** Lets the user make new goods. The picker searches for the goods number that it answers. */
  createGoods?(sought?: SoughtGoods): Promise<string | undefined | void>
}
