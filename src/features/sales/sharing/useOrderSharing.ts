import { computed, onScopeDispose, ref, watch } from 'vue'
import { pauseInSession } from '@/foundation/core/http'
import { remembered } from '@/foundation/core/remembered'
import { defineWindow, toastShow, useScreen, whileHere } from '@/foundation/platform'
import type { MenuItem, WithGaps } from '@/foundation/widgets'
import {
  KIND_LABELS,
  keptAfter,
  type PictureKind,
  readKeptKind,
  SHARE_KIND,
  type ShareKind,
} from '../rules/sharing/shareKinds'
import { shareOrderExcel } from './exportOrder'
import { SALE, SALE_RETURN } from '../orderKinds'
import { shareOrderConfirm } from '../shareOrderConfirm'
import { showTicketQrcode } from './electronicTicket'
import { shareWwxSaleDetail } from './orderCards'
import { drawPaper, drawWithGoods, sendOrderPicture } from './orderPictures'
import { shareSaleDetail, shareTavrelProgram, showShareSaleDetailPopup } from './orderSharing'
import { type OrderWayGroup, pictureWays } from './shareGroups'
import type { SharedOrder } from './types'

const openShareChooseModal = defineWindow(() => import('./ShareWindow.vue'))

const shareExcel = ({ ordersSn, type }: SharedOrder) =>
  shareOrderExcel(ordersSn, type === SALE.itemType ? SALE : SALE_RETURN)

const keptKind = remembered('nextDefaultSaleDetailShareType', { for: 'device' })

/** How long a short toast stays. */
const READING_MS = 2000

/**
 * Sharing of the order that a screen shows: the share button, which repeats the kept kind, and the
 * window with all ways. `getOrder` follows the order.
 */
export function useOrderSharing(getOrder: () => SharedOrder | undefined) {
  const quickKind = ref(readKeptKind(keptKind.value))
  const gone = new Promise<void>((resolve) => onScopeDispose(resolve))

  /** Until the order changes, or the user comes back from where its template or debt may have. */
  let held: { withGoods?: string; paper?: string } = {}
  const drop = () => (held = {})
  watch(getOrder, drop)
  useScreen().onReturn(drop)

  async function sharePicture(kind: PictureKind, withGoods = false) {
    const order = getOrder()
    if (!order) return
    const drawn = held
    const asked = { ...order, promotions: order.detail.order }
    const member = withGoods ? 'withGoods' : 'paper'
    const draw = () => (withGoods ? drawWithGoods(asked, gone) : drawPaper(asked))
    const picture = drawn[member] ?? (await whileHere(draw()))
    drawn[member] = picture
    if (picture) await sendOrderPicture(picture, kind)
  }

  const withOrder = (share: (order: SharedOrder) => Promise<unknown>) => () => {
    const order = getOrder()
    return order && share(order)
  }
  const shareWechatMiniProgram = withOrder(shareSaleDetail)
  const shareEnterpriseWechatMiniProgram = withOrder(shareWwxSaleDetail)

  const groups = (): WithGaps<OrderWayGroup> => [
    {
      title: '小程序',
      ways: [
        {
          kind: SHARE_KIND.wechatCard,
          text: KIND_LABELS[2],
          icon: 'miniprogram-o',
          run: shareWechatMiniProgram,
        },
        {
          kind: SHARE_KIND.weComCard,
          text: KIND_LABELS[4],
          icon: 'cluster-o',
          run: shareEnterpriseWechatMiniProgram,
        },
        { text: '服务小程序', icon: 'service-o', run: withOrder(shareTavrelProgram) },
        { text: '原网页', icon: 'link-o', run: withOrder(showShareSaleDetailPopup) },
        { text: '电子小票', icon: 'qr', run: withOrder(showTicketQrcode) },
      ],
    },
    {
      title: '图片',
      note: '与打印预览相同',
      ways: [
        ...pictureWays((kind) => sharePicture(kind)),
        { text: 'Excel分享', icon: 'description-o', run: withOrder(shareExcel) },
      ],
    },
    getOrder()?.type === 1 && {
      title: '图片（有商品图）',
      ways: pictureWays((kind) => sharePicture(kind, true), true),
    },
  ]

  async function openWindow() {
    const order = getOrder()
    if (!order) return
    const lineCount = order.detail.orderGood.length
    const chosen = await openShareChooseModal({ groups: groups(), lineCount })
    if (!chosen) return
    const { way, isKept } = chosen
    if (way.kind !== undefined && isKept !== undefined) await keep(way.kind, isKept)
    await way.run()
  }

  /** Without the tick the kept kind is forgotten, but the button follows at the next visit. */
  async function keep(kind: ShareKind, isTicked: boolean) {
    const kept = keptAfter(kind, isTicked)
    if (kept === undefined) keptKind.value = undefined
    else {
      keptKind.value = String(kept)
      quickKind.value = kept
    }
    if (!isTicked || kind !== SHARE_KIND.savePicture) return
    toastShow('保存单据图片到本地不可设置为默认方式', { duration: 'short' })
    // A picture that is drawn already is saved at once, and says so in the place of this message.
    await pauseInSession(READING_MS)
  }

  const SHARES: Record<ShareKind, () => unknown> = {
    0: openWindow,
    1: () => sharePicture(1),
    2: shareWechatMiniProgram,
    3: () => sharePicture(3),
    4: shareEnterpriseWechatMiniProgram,
    5: () => sharePicture(5),
  }

  /** Whatever the user answers, the order is shared then. */
  const afterConfirm = (share: () => unknown) => async () => {
    await shareOrderConfirm()
    await share()
  }

  /** While the button repeats a kept kind, the window is opened from the menu. */
  const menuItem = (): MenuItem | false =>
    quickKind.value !== SHARE_KIND.choose && {
      text: KIND_LABELS[0],
      icon: 'share-o',
      run: afterConfirm(openWindow),
    }

  return {
    label: computed(() => KIND_LABELS[quickKind.value]),
    shareButton: afterConfirm(() => SHARES[quickKind.value]()),
    menuItem,
  }
}
