/*
 * Offers two ways to show a purchase's goods to customers: publishing them to the cloud album, and
 * sending a notice about them. Both start from the lines of the shown document and pass a rights
 * check before anything else happens. A notice first goes through putOnSaleFirst, which may put
 * goods on sale or end the attempt. The tip for a fresh purchase leads to the same publishing step
 * as the menu.
 */
import { computed, ref } from 'vue'
import type { ShownDocument } from '@/domain/documents/detail/useShownDocument'
import { commodityPutOnSale, refusalOf } from '@/domain/goods/publishing/api'
import {
  confirmWithAlbumHelp,
  PUBLISH_QUESTION,
  publishGoods,
} from '@/domain/goods/publishing/publish'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import {
  checkRight,
  go,
  markStale,
  showAlert,
  showConfirm,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import {
  getWechatPlatformAuthorizedInfo,
  openAuthorizationPrompt,
} from '@/foundation/services/sharing/officialAccount'
import type { MenuItem, WithGaps } from '@/foundation/widgets'
import type { PurchaseDetail } from '../types'
import { checkGoodsList } from '../api'

/** Customers can only be told of what they can order. Answers whether all of it is on sale now. */
export async function putOnSaleFirst(goodsSns: string[]): Promise<boolean> {
  // An empty answer lets the notice go on at once, without a question.
  const missing = await withSpinner(checkGoodsList(goodsSns))
  if (missing.length === 0) return true
  const question = `${missing.length}款商品未在微商城上架，请上架后进行通知`
  if (!(await showConfirm(question, { title: '', buttons: ['取消', '上架商品'] }))) return false
  // A refusal is a text to show; without one the goods went on sale, and only then are the goods
  // marked stale.
  const refusal = refusalOf(await withSpinner(commodityPutOnSale(missing)), '上架商品失败')
  if (refusal) await showAlert(refusal)
  else markStale('goods')
  return !refusal
}

/** Shows the order's goods to customers. A purchase that was just completed invites the user to. */
export function usePublishing(
  { detail, isBooked }: ShownDocument<PurchaseDetail>,
  isFresh: boolean,
) {
  const screen = useScreen()
  const lines = () => detail.data.value?.orderGood ?? []
  const isTipOpen = ref(isFresh)
  /** Whether the official account can send. Nothing before that is known. */
  const isAuthorized = ref<boolean>()
  // Asked anew on entering the screen. A failed request keeps the last known answer, so a brief
  // outage does not change the menu entry.
  screen.onEnter(async () => {
    const found = await unlessFailed(getWechatPlatformAuthorizedInfo())
    isAuthorized.value = found ?? isAuthorized.value
  })

  async function publish(question: string, confirm: string) {
    // Order matters: whoever lacks the right is told so before being asked to confirm.
    if (!checkRight('goodsManEdit', { toast: '没有编辑权限,请联系管理员处理' })) return
    if (!(await confirmWithAlbumHelp(question, confirm))) return
    await publishGoods(lines(), {
      // The cloud spells it so.
      from: 'purchasOrder',
      success: '发布成功，赶紧分享相册给客户、下游吧，提升商品曝光~',
      // The tip stays open if publishing does not come about.
      onPublished: () => (isTipOpen.value = false),
    })
  }

  async function goToNoticeSetting() {
    if (!checkRight('marketingManagementView') || !checkRight('marketingManagementEdit')) return
    setLog(screen.name, 'purchase_immediate_notice', '点击【立即通知】')
    // The same goods may stand on several lines; lines with A, A and B give A and B.
    const goodsSnArr = [...new Set(lines().map((line) => line.goodsSn))]
    const spuIds = [...new Set(lines().map((line) => line.spuId))]
    // The notice finds the goods by their numbers where a line came without its id.
    const spuIdsArr = spuIds.every((id) => id > 0) ? spuIds : undefined
    // Questions and requests take time, and the user may have left the screen meanwhile; he is
    // then not pulled over to the notice settings.
    if (!(await putOnSaleFirst(goodsSnArr)) || !screen.isShown.value) return
    await go('eventmenu.noticeSetting', { type: 'goods', goodsSnArr, spuIdsArr })
  }

  function openWeChatService() {
    setLog(screen.name, 'purchase_open_notification', '点击【开启通知】')
    return openAuthorizationPrompt()
  }

  // Only a definite false offers to switch notices on. While the state is unknown, the notice
  // itself is offered.
  const noticeItem = (): MenuItem =>
    isAuthorized.value === false
      ? { text: '开启通知', icon: 'bullhorn-o', run: openWeChatService }
      : { text: '立即通知', icon: 'bullhorn-o', run: goToNoticeSetting }

  const items = (): WithGaps<MenuItem> => [
    isBooked.value && {
      text: '发布到云相册',
      icon: 'photo-o',
      run: () => publish(PUBLISH_QUESTION, '确认'),
    },
    isBooked.value && noticeItem(),
  ]

  // The tip needs all three: still open, the right to edit goods, and at least one line with a
  // picture.
  return {
    items,
    showsTip: computed(
      () =>
        isTipOpen.value &&
        getUserAccResource('goodsManEdit') &&
        lines().some((line) => line.imgUrl),
    ),
    // Closes the tip before the question, so it stays closed even if the user then declines.
    goShareRelease() {
      isTipOpen.value = false
      return publish(PUBLISH_QUESTION, '确认')
    },
    publishAndShare: () =>
      publish(`批量发布到商品云相册，客户快速看款。${PUBLISH_QUESTION}`, '发布并分享'),
  }
}
