import { cityOnce } from '@/foundation/core/places/addressTexts'
import { copyByClipBoard } from '@/foundation/services/copyByClipBoard'
import { defineWindow } from '@/foundation/platform'
import type { ReturnAddress } from '../settingsTypes'

type Shown = Pick<
  ReturnAddress,
  'sellerRecipientName' | 'sellerCellphone' | 'sellerRecipientArea' | 'sellerToPoint'
>

export { getReturnAddress } from '../parts/returnAddressApi'

/** Edits the one address to which buyers send goods back. Answers true when it has changed. */
export const editReturnAddress = defineWindow(() => import('../parts/ReturnAddressWindow.vue'))

export const returnAddressText = (address: Shown) =>
  cityOnce(address.sellerRecipientArea) + address.sellerToPoint

/** For a buyer who asks where to send the goods. */
export const copyReturnOrderAddress = (address: Shown) =>
  copyByClipBoard(
    [
      `收件人：${address.sellerRecipientName}`,
      `手机号码：${address.sellerCellphone}`,
      `所在地区：${cityOnce(address.sellerRecipientArea)}`,
      `详细地址：${address.sellerToPoint}`,
    ].join('\n'),
    '收货地址',
  )
