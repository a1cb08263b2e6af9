/*
 * Opens the description window on the draft's text and writes the result back to the draft, not to
 * the server. An undefined result leaves the draft as it was, while an empty text does clear the
 * description.
 */
import { addPictures } from '@/foundation/services'
import { editDescription } from '@/foundation/widgets'
import type { GoodsEditor } from '../editor'
import { uploadLog } from '../pictures/uploadLog'

export async function describeGoods(editor: GoodsEditor): Promise<void> {
  async function choosePictures() {
    const observer = uploadLog(editor.logStep)
    return (await addPictures({ module: 'goodsDesc', observer })).map(({ url }) => url)
  }
  const html = editor.draft.good.description ?? ''
  const edited = await editDescription({ title: '商品描述', html, choosePictures })
  if (edited !== undefined) editor.draft.good.description = edited
}
