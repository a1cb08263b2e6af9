/*
 * Runs the screen that brings the member card to WeChat: first the shop's papers as a
 * sub-merchant, then the card itself, which needs the merchant's id. One load reads all parts, and
 * in its data null means there is none while undefined means it could not be read. Saving depends
 * on that difference, because taking an unread part for an absent one would create it twice. The
 * papers are edited in a draft of their own; the card is built from the stored one.
 */
import { computed, reactive, watch } from 'vue'
import { getMemberCardInfo } from '@/features/clients/memberCard/api'
import { isCardOpen } from '@/features/clients/rules/memberCard'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  defineWindow,
  go,
  keepBoth,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { getMiniProgramName } from '@/foundation/services/sharing/miniPrograms'
import { withScheme } from '@/foundation/services/slots/api'
import { chooseOption, pickDate, useUnsavedGuard } from '@/foundation/widgets'
import type { SubMerchant } from '../wechatTypes'
import {
  getCategories,
  getSubMerchant,
  getWechatCard,
  hasOwnMiniProgram,
  sendSubMerchant,
  sendWechatCard,
  updateWxMemberCardStatus,
} from '../wechatApi'
import { cardForm } from './cardForm'

const openLetter = defineWindow(() => import('./LetterWindow.vue'))

export const PAPERS = [
  { key: 'protocolUrl', label: '授权函' },
  { key: 'agreementMediaUrl', label: '营业执照' },
  { key: 'operatorMediaUrl', label: '经营者身份证' },
] as const

/**
 * Merged as one group: a secondary category has meaning only within its primary one, so the pair
 * must not be mixed from two people's edits.
 */
const CATEGORIES = ['primaryCategoryId', 'secondaryCategoryId'] as const

/** A part that cannot be read is told of, and leaves the others standing. It is then undefined. */
const orTold = <Payload>(asked: Promise<Payload>) =>
  asked.catch((error) => void reportFailure(error))

async function readAll() {
  // The categories are the one part whose failure fails the whole load, as it is not wrapped in
  // orTold.
  const categories = await getCategories()
  const merchant = await orTold(getSubMerchant())
  // The merchant has to be read first, since its id is needed to ask for the card. The other reads
  // do not depend on each other and run together.
  const [wechatCard, info, hasOwn] = await Promise.all([
    merchant?.merchantId ? orTold(getWechatCard(merchant.merchantId)) : null,
    orTold(getMemberCardInfo()),
    hasOwnMiniProgram(),
  ])
  return { categories, merchant, wechatCard, info, hasOwn }
}

export function useWechatCard() {
  const load = useLoad(readAll)
  const { saving, run } = useSave()
  // Kept apart from the saving of papers and card, so that the switch shows its own progress.
  const switching = useSave()
  const merchant = reactive<SubMerchant>({})
  let opened: SubMerchant = {}
  const { markSaved, isDirty } = useUnsavedGuard(() => merchant)
  const data = load.data

  // Any new data arrives here, also after a return to the screen. Unsaved edits win: draft and
  // base then both stay as they are.
  watch(data, () => {
    if (isDirty.value) return
    // A copy, so that the base for the merge is not the loaded object itself.
    opened = { ...data.value?.merchant }
    Object.assign(merchant, opened)
    markSaved()
  })
  useScreen().onReturn(load.reload)

  const card = computed(() => data.value?.info?.card)
  const category = computed(() =>
    data.value?.categories.find((one) => one.primary_category_id === merchant.primaryCategoryId),
  )
  const subCategory = computed(() =>
    category.value?.secondary_category.find(
      (one) => one.secondary_category_id === merchant.secondaryCategoryId,
    ),
  )

  async function openPrimaryCategory() {
    const categories = data.value?.categories ?? []
    const options = categories.map((one) => ({ value: one, text: one.category_name }))
    const chosen = (await chooseOption('经营类目', options, category.value))?.value
    if (!chosen) return
    merchant.primaryCategoryId = chosen.primary_category_id
    // The former secondary category belongs to another primary one, so the first of the new list
    // takes its place, or none if the list is empty.
    merchant.secondaryCategoryId = chosen.secondary_category[0]?.secondary_category_id
  }

  async function openSecondaryCategory() {
    const options = (category.value?.secondary_category ?? []).map((one) => ({
      value: one.secondary_category_id,
      text: one.category_name,
    }))
    const chosen = await chooseOption('二级类目', options, merchant.secondaryCategoryId)
    if (chosen) merchant.secondaryCategoryId = chosen.value
  }

  async function setDeadlineTime() {
    // The deadline is held in milliseconds here; getSubMerchant has already multiplied the seconds
    // it receives by 1000.
    const date = await pickDate({ title: '有效期', date: merchant.endTime || Date.now() })
    if (!date) return
    if (date.getTime() <= Date.now()) return toastShow('选择的时间不能小于当前时间')
    merchant.endTime = date.getTime()
  }

  async function choosePhoto(key: (typeof PAPERS)[number]['key']) {
    const [picture] = await addPictures({ module: 'memberCard', max: 1 })
    if (picture) merchant[key] = picture.url
  }

  /** `isOwn`: the card belongs to the company's own mini program. */
  async function selectWechatMemberType(isOwn: boolean) {
    // Compared with what was loaded, not with the draft. If nothing was stored, choosing her own
    // and turning back gives undefined again, so the draft equals its start.
    const known = data.value?.merchant?.depositOriginalId
    // Whoever turns back from her own to the public one, which it was, has changed nothing.
    merchant.depositOriginalId = isOwn
      ? known || (await getMiniProgramName('deposit'))
      : known && ''
  }

  /** What could not be read at first is read now: without it, a second one would be made. */
  async function readMissing() {
    const known = data.value
    // Only undefined leads to a new read; null is a firm answer that the shop has not applied.
    const stored = known?.merchant === undefined ? await getSubMerchant() : known.merchant
    // readAll sets the card to null when the merchant could not be read, without having asked for
    // it. So a null card is believed only if the merchant was known; otherwise the card is asked
    // for with the id found now.
    const wechatCard =
      stored?.merchantId && (!known?.merchant || known.wechatCard === undefined)
        ? await getWechatCard(stored.merchantId)
        : (known?.wechatCard ?? null)
    // These reads are not wrapped in orTold, so a failure stops the action before anything is
    // sent.
    return { stored, wechatCard, info: known?.info ?? (await getMemberCardInfo()) }
  }

  const subMerchantUpdate = () =>
    run(async (ticket) => {
      // A colleague may have sent papers since it was opened: another merchant must not be made.
      const [stored, info] = await whileHere(
        Promise.all([getSubMerchant(), data.value?.info ?? getMemberCardInfo()]),
      )
      // Merges three states: the papers stored now, those opened and the draft. A merchant id
      // found in the stored papers makes sendSubMerchant update instead of submit.
      const whole = await keepBoth<SubMerchant>(stored ?? {}, opened, merchant, [CATEGORIES])
      // The logo always comes from the shop's card and is not edited here. Without a card nothing
      // is spread, and the merged value stays.
      const shopLogo = info?.card && { shopLogo: withScheme(info.card.shopLog) }
      await sendSubMerchant({ ...whole, ...shopLogo }, ticket)
      // Has to come before the reload, or the watch would take the draft for unsaved and ignore
      // what is read.
      markSaved()
      toastShow(stored?.merchantId ? '修改成功' : '提交成功，请等待微信审核', { duration: 'short' })
      await load.reload()
    })

  const memberUpdate = () =>
    run(async (ticket) => {
      const { stored, wechatCard, info } = await whileHere(readMissing())
      // A card cannot be sent without a merchant id, as both the form and the lookup of an
      // existing card use it.
      if (!stored?.merchantId) return showAlert('请先提交子商户资料')
      const form = info && cardForm(info, stored.merchantId)
      if (!form) return askToOpenCard()
      await sendWechatCard(wechatCard, form, ticket)
      // Should it not be read again now, the next tap must not make a second card.
      if (data.value) data.value = { ...data.value, wechatCard: undefined }
      // Uses the card found before sending, so the text fits what was done: null means a first
      // submission, anything else an update.
      toastShow(wechatCard ? '信息同步修改成功' : '提交成功，请等待微信审核', { duration: 'short' })
      await load.reload()
    })

  async function askToOpenCard() {
    const question = '请先开启会员卡，是否前往会员卡页面开启？'
    if (await showConfirm(question, { buttons: ['取消', '去开启'] })) {
      await go('eventmenu.memberCard')
    }
  }

  async function initiateWeChatMemberCard(isOn: boolean) {
    await switching.run(async () => {
      const { info } = await whileHere(readMissing())
      // Applies to switching off as well as on: neither is sent while the shop's card is not open.
      if (!info || !isCardOpen(info)) return askToOpenCard()
      await updateWxMemberCardStatus(isOn)
      // Only the card information is read again, which shows the state the switch really has;
      // merchant and WeChat card keep their loaded values.
      if (data.value) data.value = { ...data.value, info: await getMemberCardInfo() }
    })
  }

  // Judged by the loaded papers, not the draft, so unsaved edits do not change it.
  const isApproved = computed(() => data.value?.merchant?.status === 'APPROVED')
  const isCardApproved = computed(() => data.value?.wechatCard?.status === 'CARD_STATUS_VERIFY_OK')

  // Both approvals are needed. The parameter makes the member card screen open its sharing choices
  // after its first load.
  const sendWechatMemberCard = () =>
    isApproved.value && isCardApproved.value
      ? go('eventmenu.memberCard', { openShareModal: true })
      : showAlert('子商户资料和会员卡都通过微信审核后，才能发送会员卡。', { title: '还不能发送' })

  return {
    load,
    merchant,
    saving,
    card,
    category,
    subCategory,
    isApproved,
    isCardApproved,
    isSwitching: switching.saving,
    openPrimaryCategory,
    openSecondaryCategory,
    setDeadlineTime,
    choosePhoto,
    selectWechatMemberType,
    subMerchantUpdate,
    memberUpdate,
    initiateWeChatMemberCard,
    sendWechatMemberCard,
    showDownloadUrl: () => openLetter(),
    mayEdit: getUserAccResource('marketingManagementEdit'),
  }
}
