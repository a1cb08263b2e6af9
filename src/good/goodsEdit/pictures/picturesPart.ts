/*
 * Loads the pictures of a stored item into its draft, by goods id or by SPU with a share for each
 * SKU, and replaces them with uploaded copies when a barcode record is imported.
 */
import { uploadOutsidePictures } from '@/commonModule'
import { showAlert } from '@/platform'
import { getGoodsMedia, getSpuMedia } from '../../mediaApi'
import { MAX_PICTURES } from '../../rules/mediaList'
import type { EditorPart } from '../editor'
import { addToAlbum, mainAlbum } from './album'

export const picturesPart: EditorPart = {
  async load(draft) {
    if (!draft.multSpecIsOpen) {
      draft.single.imgList = await getGoodsMedia(draft.single.id ?? 0)
      return
    }
    const { main, ofSku } = await getSpuMedia(draft.spuId ?? 0)
    draft.imgSpList = main
    for (const sku of draft.selectedSpecList) sku.imgList = ofSku(sku.id)
  },

  async importBarcodeInfo(editor, { img, imgList = [] }) {
    const links = img ? [img, ...imgList] : imgList
    const surplus = links.length - MAX_PICTURES
    // Comes before the lists are emptied, so an import with too many pictures leaves the draft's
    // own untouched.
    if (surplus > 0) {
      return showAlert(`本次导入的商品图片已超过9张，请至少删除${surplus}张再操作！`)
    }
    editor.draft.imgSpList = []
    editor.draft.single.imgList = []
    const pictures = await uploadOutsidePictures(links, 'goodsAlbum')
    await addToAlbum(mainAlbum(editor), pictures)
  },
}
