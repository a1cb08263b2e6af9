import { offered } from '@/foundation/platform'

/** The order editor that looks for goods. */
export interface PictureAsker {
  path: 'saleEdit' | 'saleReturnEdit'
  /** Hears of the SKU that the user has chosen, once the editor is shown again. */
  take(goodsId: number): unknown
}

/** Finds goods by a photo, which the assistant's room brings. */
export interface PictureSearch {
  /** From the photo to the list of what was found. Without an editor, a chosen SKU begins an order. */
  searchByPicture(asker?: PictureAsker): Promise<void>
}

export const searchByPicture = async (asker?: PictureAsker) =>
  (await offered('pictureSearch')[0]?.())?.searchByPicture(asker)
