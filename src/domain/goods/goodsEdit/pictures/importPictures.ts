import { uploadOutsidePictures } from '@/foundation/services'
import { showAlert } from '@/foundation/platform'
import { MAX_PICTURES } from '../../rules/draft/mediaList'
import type { BarcodeInfo } from '../../types/barcodeRules'
import type { GoodsEditor } from '../editor'
import { addToAlbum, mainAlbum } from './album'

/** A public record's pictures take the place of the goods item's own, which stay where it has none. */
export async function importPictures(editor: GoodsEditor, info: Partial<BarcodeInfo>) {
  const links = [info.img || [], info.imgList ?? []].flat()
  const surplus = links.length - MAX_PICTURES
  if (surplus > 0) return showAlert(`本次导入的商品图片已超过9张，请至少删除${surplus}张再操作！`)
  const pictures = await uploadOutsidePictures(links, 'goodsAlbum')
  if (pictures.length === 0) return
  editor.draft.imgSpList = []
  editor.draft.single.imgList = []
  await addToAlbum(mainAlbum(editor), pictures)
}
