/*
 * Keeps the client, the goods item and the picture that the assistant writes about, and lets the
 * user change them through windows. An operation that opens a window resolves to true when it has
 * replaced a subject, and to false when the user backs out or picks the same one again. Changing
 * the goods empties the picture, which a later read of the cover may fill. Apart from this state,
 * an SMS can be started from a client's id alone: the number is read afresh and then checked
 * before the composer opens.
 */
import { shallowRef } from 'vue'
import { defineWindow, showAlert, toastShow, whileHere } from '@/foundation/platform'
import { isRequestFailure } from '@/foundation/core/http'
import { isHidden, type PhoneNumber, shownNumber } from '@/foundation/core/text/phoneNumbers'
import { composeSms } from '@/foundation/services/links/phoneLinks'
import type { MediaItem } from '@/domain/goods/types'
import { findClient } from '@/features/clients/api'
import { getImgList } from '../assistantApi'
import type { AiChatMessage, ClientSubject, GoodsSubject } from '../assistantTypes'

const pickClient = defineWindow(() => import('./ClientSubjectPicker.vue'))
const pickGoods = defineWindow(() => import('./GoodsSubjectPicker.vue'))
const openGallery = defineWindow(() => import('./PictureGallery.vue'))

const isCover = ({ type }: MediaItem) => type === 1

/** Whom and what the texts are about. Each operation tells whether that has changed. */
export function useSubjects() {
  // These refs are shallow, so a subject has to be replaced as a whole; a change to a field inside
  // it would update nothing that watches it.
  const checkedClientObj = shallowRef<ClientSubject>()
  const checkedGoodsObj = shallowRef<GoodsSubject>()
  /** Without one, the main picture is meant. */
  const checkedImage = shallowRef<MediaItem>()

  async function openClientModal(): Promise<boolean> {
    const client = await pickClient({ selectedId: checkedClientObj.value?.clientId })
    // With client 7 chosen, picking 7 again keeps the old object and gives false, while picking 8
    // stores it and gives true.
    if (!client || client.clientId === checkedClientObj.value?.clientId) return false
    checkedClientObj.value = client
    return true
  }

  async function showCover({ goodId }: GoodsSubject) {
    if (!goodId) return
    const images = await getImgList(goodId)
    // The goods or the picture may have changed while the list was being read, so a late answer
    // must not overwrite the newer choice.
    if (checkedGoodsObj.value?.goodId === goodId && !checkedImage.value) {
      checkedImage.value = images.find(isCover)
    }
  }

  // The old picture belongs to the former goods item. It has to be emptied before showCover runs,
  // which fills in a cover only where no picture is set.
  function changeGoods(goods: GoodsSubject) {
    checkedGoodsObj.value = goods
    checkedImage.value = undefined
  }

  async function openGoodsModal(): Promise<boolean> {
    const goods = await pickGoods({ selectedId: checkedGoodsObj.value?.goodId })
    if (!goods || goods.goodId === checkedGoodsObj.value?.goodId) return false
    changeGoods(goods)
    // Not awaited, so the caller learns of the change at once and the cover follows when it has
    // been read.
    if (goods.imagine) void showCover(goods)
    return true
  }

  /** The pictures of the goods item that a reply is about, which may be an older one. */
  async function openImageGalleryModal(reply: AiChatMessage): Promise<boolean> {
    const { businessId: goodId = 0, name = '', goodsSn = '', urlList = [] } = reply
    const images = await whileHere(getImgList(goodId))
    const [address] = urlList
    // The cover stands in only for a reply that names no address. If the named picture is no
    // longer among the images, nothing is found and the alert follows, even when a cover exists.
    const current = images.find(address ? ({ url }) => url === address : isCover)
    if (!current) {
      await showAlert('商品未设置图片，无法切换图片')
      return false
    }
    const picture = await openGallery({ goodId, images, current })
    if (!picture || picture.id === current.id) return false
    // The reply may be about other goods than those chosen now, so item and picture are set
    // together to keep them matching.
    checkedGoodsObj.value = { goodId, name, goodsSn }
    checkedImage.value = picture
    return true
  }

  return {
    checkedClientObj,
    checkedGoodsObj,
    checkedImage,
    changeGoods,
    showCover,
    openClientModal,
    openGoodsModal,
    openImageGalleryModal,
  }
}

const NO_RIGHT = '由于您无查看客户手机号的权限，无法使用短信功能，请联系公司管理员开通'

async function readNumber(clientId: number): Promise<PhoneNumber | undefined> {
  try {
    const client = await whileHere(findClient(clientId))
    // The cellphone comes first; the other phone is taken when the cellphone has nothing to show.
    return client && (shownNumber(client.cellphone) ? client.cellphone : client.phone)
  } catch (error) {
    // Only a failed request counts as an unreadable number; other errors go on to the caller.
    if (!isRequestFailure(error)) throw error
    return undefined
  }
}

/** Opens the phone's message composer for a client. */
export async function smsSend(clientId?: number): Promise<void> {
  if (!clientId) return toastShow('客户不存在')
  const number = await readNumber(clientId)
  // The order matters: a failed read, a client without a number and a number hidden from this user
  // each get their own message, and what is left can be dialled.
  if (number === undefined) toastShow('无法获取手机号')
  else if (!shownNumber(number)) await showAlert('该客户没有记录电话号码')
  else if (isHidden(number)) toastShow(NO_RIGHT)
  else await composeSms(number)
}
