/*
 * Runs the screen on which the shop's member card is edited. A load fills the draft, the unsaved
 * guard tells whether the user has changed it, and a save first merges the draft with the card as
 * stored by then. After a save the card is read again, the poster opens, and a card that is also
 * at WeChat leads to an offer to go to its own screen.
 */
import { reactive, watch } from 'vue'
import { getMemberCardInfo } from '@/features/clients/memberCard/api'
import type { MemberCard } from '@/features/clients/memberCard/types'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { isOn, toFlag } from '@/foundation/core/numbers/flags'
import {
  defineWindow,
  go,
  keepBoth,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { useUnsavedGuard } from '@/foundation/widgets'
import { type CardDraft, defaultImgCardUrlList, saveMemberCardInfo } from '../cardApi'
import { openCardPoster, openCardSharing } from '../sharing'

const chooseFace = defineWindow(() => import('./FaceWindow.vue'))

const SHARE_FAILURE = '分享失败，可能是没有手机存储权限或者图片链接问题'
const TO_WECHAT =
  '保存成功，您已开通微信会员卡，如需同步本次修改信息至微信会员卡，请到【微信会员卡】设置页面点击“提交会员卡信息审核”按钮提交审核，是否前往？'

/**
 * Cuts only a leading "http:" or "https:", so the address then starts with "//". cardNames and
 * cardForm put a scheme back through withScheme.
 */
const withoutScheme = (address: string) => address.replace(/^https?:/, '')

export function useMemberCard() {
  const { params } = useScreen<'eventmenu.memberCard'>()
  const { saving, run } = useSave()
  // What is known already need not be typed for the first card.
  const { comName = '', logo = '' } = AppContext.mainCompany ?? {}
  const draft = reactive({
    shopName: comName,
    cardName: '',
    useTip: '',
    isOpen: false as boolean | undefined,
    cardPic: defaultImgCardUrlList()[0] ?? '',
    shopLog: withoutScheme(logo),
  })
  const { isDirty, markSaved } = useUnsavedGuard(() => draft)

  const load = useLoad(async () => {
    const info = await getMemberCardInfo()
    if (!info) throw new RequestError('refused', { message: '获取会员卡信息失败，请重试' })
    return info
  })
  const stored = () => load.data.value?.card
  /** From which the draft began. */
  let opened: Partial<MemberCard> = {}

  // Makes a card the new starting point: draft, merge base and guard move together. If opened
  // stayed behind, the next merge would compare against an outdated card.
  function take(card: CardDraft) {
    const { shopName, cardName, useTip, cardPic, shopLog, status } = card
    Object.assign(draft, { shopName, cardName, useTip, cardPic, shopLog, isOpen: isOn(status) })
    opened = card
    markSaved()
  }
  watch(load.data, () => {
    const card = stored()
    // What is read again after a save may arrive when the user has gone on writing.
    if (card && !isDirty.value) take(card)
  })

  const shareCard = () => openCardSharing({ failure: SHARE_FAILURE })
  if (params.openShareModal) {
    // Stops after the first read, so that the reload after a save does not open the sharing
    // choices again. The callback can use stop because the watch does not run at once.
    const stop = watch(load.data, () => {
      stop()
      void shareCard()
    })
  }

  async function pickFace() {
    // Closing the window without a choice keeps the face as it is.
    draft.cardPic = (await chooseFace({ chosen: draft.cardPic })) ?? draft.cardPic
  }

  const addPicture = async () => (await addPictures({ module: 'memberCard', max: 1 }))[0]?.url

  async function uploadFace() {
    draft.cardPic = (await addPicture()) ?? draft.cardPic
  }

  async function uploadLogo() {
    const url = await addPicture()
    if (url) draft.shopLog = withoutScheme(url)
  }

  /** A colleague may have changed the card since it was opened. */
  async function toStore(edited: CardDraft) {
    // When the fresh read brings no card, the one loaded earlier serves; for a first card there is
    // neither, and nothing is merged.
    const now = (await whileHere(getMemberCardInfo()))?.card ?? stored()
    // Spreading opened under the edits gives fields that the form lacks their starting value, so
    // they do not pass for changes of this user.
    const whole = now && (await keepBoth<MemberCard>(now, opened, { ...opened, ...edited }))
    // The version comes from the card just read, not from the one opened, and is 0 for a first
    // card.
    return { ...edited, ...whole, optimisticLockVersion: now?.optimisticLockVersion ?? 0 }
  }

  async function save() {
    const { isOpen, ...card } = draft
    if (!card.cardPic || !card.shopLog) return showAlert('请上传会员卡图片和公司logo')
    if (!card.shopName || !card.cardName || !card.useTip) {
      return showAlert('请完善卡片信息（商户名称，会员卡名称，使用提醒）')
    }
    const isSaved = await run(async (ticket) => {
      const sent = await toStore({ ...card, status: toFlag(isOpen) })
      await withSpinner(saveMemberCardInfo(sent, ticket))
      // Taking what was sent marks the draft as saved. Without it the watch on the load would
      // still see unsaved edits and ignore the reload.
      take(sent)
      return true
    })
    if (!isSaved) return
    void load.reload()
    void openCardPoster()
    // The reload above is not awaited, so this may still look at the earlier read. That is enough,
    // as this screen does not edit the WeChat id.
    if (!stored()?.wxMemberCardId) return toastShow('保存成功', { duration: 'short' })
    if (await showConfirm(TO_WECHAT, { buttons: ['取消', '前往'] })) {
      await go('eventmenu.weChatMemberCard')
    }
  }

  return {
    load,
    draft,
    saving,
    save,
    shareCard,
    pickFace,
    uploadFace,
    uploadLogo,
    mayEdit: getUserAccResource('marketingManagementEdit'),
  }
}
