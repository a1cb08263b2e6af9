/*
 * Connects the editor with the places where its goods are shown: the album, the micro-shop and the
 * share sheet. The switches change only the draft and wait for the save, whereas sharing and
 * refreshing work on the stored goods. Those actions can change the stored goods behind the
 * editor's back, so `followPublishing` merges the result into the draft, either when the share
 * sheet reports a listing or when the user comes back from another screen.
 */
import { getUserAccResource } from '@/foundation/core/appContext'
import { StatusCode } from '@/foundation/core/http'
import { tip } from '@/foundation/core/remembered'
import { setLog } from '@/foundation/core/log'
import {
  checkRight,
  defineWindow,
  go,
  showAlert,
  toastShow,
  useLoad,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { getLinkedCommodity, refreshPost } from '../../publishing/api'
import { skusOf } from '../../rules/draft/goodsDraft'
import { shareGoods } from '../../shareGoods'
import type { GoodsEditor } from '../editor'
import { followPublishing } from './followPublishing'
import { startsOnSale } from './onSaleDefault'

const openOnSaleWindow = defineWindow(() => import('./SkuOnSaleWindow.vue'))

const isAlbumTipDue = tip('goodsAlbumTips', { for: 'device', closed: 'true' })
const isReminderDue = tip('saveGoodsTips', { for: 'device', closed: 'true' })

async function remindToSave(): Promise<void> {
  if (!isReminderDue.value) return
  await showAlert('记得点击「保存」哦~', { title: '', button: '知道了' })
  // Put off only after the alert has closed, and for this device, so the reminder is not shown
  // again there.
  isReminderDue.value = false
}

/** The goods item in the album and in the micro-shop. `showSwitches` brings those into sight. */
export function useSelling(editor: GoodsEditor, showSwitches: () => void) {
  const screen = useScreen()
  // Read from the stored copy, since the draft's first SKU may have a new number or no id yet. It
  // is undefined for goods that were never saved.
  const firstStored = () => editor.stored && skusOf(editor.stored)[0]

  function changPostStatus(isOn = false): void {
    editor.draft.goodsExtra.postStatus = isOn ? 1 : 0
    if (isOn) void remindToSave()
  }

  function publishInPlace(withTip = false): void {
    const { draft } = editor
    draft.goodsExtra.postStatus = 1
    // With several SKUs the micro-shop status is left alone here, as it is chosen for each SKU in
    // the on-sale window.
    if (!draft.multSpecIsOpen && getUserAccResource('commodityManEdit')) {
      draft.single.wechatShopOnsaleStatus = 1
    }
    showSwitches()
    if (withTip && isAlbumTipDue.value) {
      toastShow('已打开相册开关，保存后即可分享')
      isAlbumTipDue.value = false
    }
  }

  const follow = () => followPublishing(editor)
  /** On another screen, where the goods may be published, listed or taken off sale. */
  let isAway = false
  screen.onEnter(async () => {
    if (!isAway) return
    // Cleared before the first await, so that entering again during the reload does not start a
    // second one.
    isAway = false
    await follow()
    // Comes after `follow`, because the lookup takes its goods number from `editor.stored`, which
    // `follow` replaces.
    await linked.reload()
  })

  async function goodsShare(): Promise<void> {
    const goodsId = firstStored()?.id
    if (!goodsId) return
    setLog(
      screen.name,
      'goods-share-exposure-onlinegoodslink',
      '商品分享-曝光分享线上Brindle商品链接',
    )
    const skuEnable = editor.stored?.multSpecIsOpen
    editor.wasShared = true
    await shareGoods({ goodsId, skuEnable, publishInPlace, onListed: follow })
    // Known only once sharing has ended: if it led to another screen, this one is hidden now and
    // has to catch up on return.
    isAway = !screen.isShown.value
  }

  async function updatePost(): Promise<void> {
    const { statusCode } = await withSpinner(refreshPost(firstStored()?.goodsSn ?? ''))
    const outcome = statusCode === StatusCode.success ? '刷新成功！' : '刷新失败！'
    toastShow(outcome, { duration: 'short', position: 'center' })
  }

  async function editWechatShopOnSale(): Promise<void> {
    if (!checkRight('commodityManEdit')) return
    // The user's last choice is offered only for brand-new goods. Stored goods and copies keep the
    // status they came with, and so does a SKU that was already edited.
    if (!editor.stored && !editor.isCopyAdd && startsOnSale()) {
      for (const sku of editor.draft.selectedSpecList)
        if (!sku.isEdited) sku.wechatShopOnsaleStatus = 1
    }
    await openOnSaleWindow({ editor })
  }

  /** What the micro-shop calls these goods, if it knows them. */
  async function getBrdGoodsByGoodsSn() {
    const { goodsSn } = firstStored() ?? {}
    if (!goodsSn || !getUserAccResource('commodityManView')) return undefined
    const { id, spuId, name } = (await getLinkedCommodity(goodsSn)) ?? {}
    // Both ids are needed to open the micro-shop's own editor, so a match that lacks either counts
    // as no link.
    return id && spuId ? { id, spuId, name: name ?? '' } : undefined
  }
  const linked = useLoad(getBrdGoodsByGoodsSn)

  function goBrdGoodsEdit({ id, spuId }: { id: number; spuId: number }) {
    // Set before leaving, since `onEnter` looks at `isAway` when the user returns.
    editor.wasShared = isAway = true
    return go('eventmenu.brdGoodsEdit', {
      brdGoodsId: id,
      brdGoodsSpuId: spuId,
      skuEnable: editor.stored?.multSpecIsOpen,
    })
  }

  return {
    linked: linked.data,
    goBrdGoodsEdit,
    changPostStatus,
    publishInPlace,
    goodsShare,
    updatePost,
    editWechatShopOnSale,
  }
}
