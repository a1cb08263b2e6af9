import { go, showAlert, showChoice, showConfirm, withSpinner } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { markGoodsStale } from '../staleMarks'
import { batchEnableShopPost, type Numbered, refusalOf } from './api'

export const PUBLISH_QUESTION = '无图片的商品默认不发布相册，确认批量发布相册？'
const CHOICE = { confirm: 2, help: 3 }

/** A question with the way to the album's help page. Answers whether it was confirmed. */
export async function confirmWithAlbumHelp(question: string, confirm = '确认'): Promise<boolean> {
  const choice = await showChoice(question, ['取消', confirm, '了解商品云相册>>'])
  if (choice === CHOICE.help) await openHelpDocument('HELP_GOODS_ALBUM')
  return choice === CHOICE.confirm
}

interface Publishing {
  /** Tells the cloud which screen has published them. */
  from?: string
  /** The words of the offer. */
  success?: string
  /** Runs before the offer is made. */
  onPublished?: () => unknown
}

/** Publishes goods in the album, and offers to share it. */
export async function publishGoods(goods: Numbered, options: Publishing = {}): Promise<void> {
  const { from, success = '发布成功，赶紧分享相册给客户、下游吧~', onPublished } = options
  const refusal = refusalOf(await withSpinner(batchEnableShopPost(goods, from)), '批量发布相册失败')
  if (refusal) return showAlert(refusal)
  markGoodsStale()
  onPublished?.()
  const wantsToShare = await showConfirm(success, { buttons: ['取消', '分享相册'] })
  if (wantsToShare) await go('eventmenu.goodsAlbum')
}
