/*
 * Runs a batch share from the chosen goods to the customers. `shareGoodsList` settles which goods
 * go along, saves the share, works out the price range and hands both to `deliverShare`; on
 * success the contact is noted and a popup may lead into the mini program. The selection is a ref
 * handed in by the caller, and it is replaced here once its goods have been put on sale.
 */
import { computed, type ShallowRef } from 'vue'
import { priceRangeText } from '@/domain/goods/rules/priceRange'
import { markGoodsStale } from '@/domain/goods/staleMarks'
import { notingOnce } from '@/features/clients/contactNotes'
import type { PromotedClient } from '@/features/clients/types'
import { getUserAccResource } from '@/foundation/core/appContext'
import { remembered } from '@/foundation/core/remembered'
import {
  openDialog,
  reportFailure,
  showAlert,
  showChoice,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { whilePatient } from '@/foundation/plugins'
import { soldPrices, toSentShare } from '../../rules/batchPrices'
import { saveShare } from '../api'
import type { SentShare, SharedGoods, ShareInfo } from '../types'
import { deliverShare, openWechatSelfOrder } from './deliverShare'
import ShareResultPopup from './ShareResultPopup.vue'

/** Goods that the shop does not sell yet are put on sale with the share. */
const hasSelectPutOn = remembered('wechatSelectedPutOn', {
  for: 'user',
  as: ['1', '0'],
  usual: true,
})
const NOT_ALL_ON_SALE = '部分商品未上架商城，您可以上架完成后分享或仅分享已上架商品'

export function useBatchShare(
  selectedGoods: ShallowRef<readonly SharedGoods[]>,
  member?: PromotedClient,
) {
  const { isShown } = useScreen()
  const { saving, run } = useSave()
  const noteShare = notingOnce(member, '推送商品')
  // An explicit 0 counts as not on sale; goods whose `isOnSale` is undefined pass as listed.
  const listed = computed(() => selectedGoods.value.filter(({ isOnSale }) => isOnSale !== 0))
  const areAllListed = computed(() => listed.value.length === selectedGoods.value.length)

  const selectPutOn = () => (hasSelectPutOn.value = !hasSelectPutOn.value)
  const mayPutOn = getUserAccResource('commodityManEdit')

  /** Whether to put the others on sale too; nothing when she would rather not share now. */
  async function chooseType(): Promise<SentShare['type'] | undefined> {
    if (areAllListed.value) return 0
    if (mayPutOn && hasSelectPutOn.value) return 1
    // Without the right to edit and with nothing listed, no way is left and the dialog offers just
    // the cancel button.
    const ways = [
      ...(mayPutOn ? [{ text: '上架并分享', type: 1 as const }] : []),
      ...(listed.value.length > 0 ? [{ text: '仅分享已上架', type: 0 as const }] : []),
    ]
    const buttons = ['取消', ...ways.map(({ text }) => text)]
    // Buttons count from 1 and cancel is the first, so the second gives 2 - 2 = 0, the first way.
    // Cancel gives `ways[-1]`, which is undefined and stops the share.
    return ways[(await showChoice(NOT_ALL_ON_SALE, buttons)) - 2]?.type
  }

  async function bringToCustomers(info: ShareInfo, priceText: string) {
    if (!(await deliverShare(info, priceText))) return
    await noteShare()
    // By then she may be at work on another screen.
    if (!isShown.value) return
    if (await openDialog(ShareResultPopup, {})) await openWechatSelfOrder(info)
  }

  const shareGoodsList = () =>
    run(async (ticket) => {
      if (selectedGoods.value.length === 0) return showAlert('请添加分享商品')
      const type = await chooseType()
      if (type === undefined) return
      const shared = type === 1 ? selectedGoods.value : listed.value
      const info = await withSpinner(saveShare(toSentShare(shared, type), ticket))
      // Stands after the save, so a failed save leaves the selection as it was. The array is
      // replaced because a shallow ref does not notice changes inside it. From then on
      // `areAllListed` holds, and sharing the same goods again asks nothing.
      if (type === 1) {
        selectedGoods.value = selectedGoods.value.map((goods) => ({ ...goods, isOnSale: 1 }))
        markGoodsStale()
      }
      // `Math.min()` of nothing is Infinity, so without prices the text stays empty. Prices of 12,
      // 8 and 30 give `priceRangeText(8, 30)`.
      const prices = shared.flatMap(soldPrices)
      const priceText =
        prices.length > 0 ? priceRangeText(Math.min(...prices), Math.max(...prices)) : ''
      // WeChat answers late, or never, where she stays there.
      await whilePatient(bringToCustomers(info, priceText).catch(reportFailure))
    })

  return { saving, areAllListed, mayPutOn, hasSelectPutOn, selectPutOn, shareGoodsList }
}
