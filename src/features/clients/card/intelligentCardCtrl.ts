import { ref } from 'vue'
import { deepCopy } from '@/foundation/core/collections/records'
import { isRefused } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { messageOf, showChoice, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { deleteCardPicture, getFirstCard, getUserCard, saveUserCard } from './api'
import type { UserCard } from './types'
import {
  cardAsSaved,
  findCardFault,
  MAX_CARD_PICTURES,
  picturesLeftOut,
  withoutPictures,
} from '../rules/businessCard'

const DEFAULT_LOGO = '/img/activities/fifthAnniversaryCelebration/default_logo.png'
const UPLOAD = { module: 'userCard', albumText: '从相册选择' }
const CHOICE = { discard: 1, save: 2 }

export async function loadCard(): Promise<UserCard> {
  const first = await getFirstCard()
  try {
    return (await getUserCard(first.userId)) ?? first
  } catch (error) {
    if (!isRefused(error)) throw error
    toastShow(messageOf(error))
    return first
  }
}

export function useIntelligentCard(loaded: UserCard) {
  /** As the cloud holds it, or without an `id` as it was offered. */
  let stored = loaded
  const card = ref(deepCopy(loaded))
  const { isDirty, markSaved } = useUnsavedGuard(() => card.value)
  const { saving, run } = useSave()
  // The save tells what is missing in the card's own words, so the rows keep quiet.
  useForm()

  /** Answers whether it is saved. A picture whose deletion fails is tried again by the next save. */
  const saveOrUpdate = () =>
    run(async (ticket) => {
      const fault = findCardFault(card.value)
      if (fault) return void toastShow(fault)
      const sent = cardAsSaved(card.value, ServerConfig.cdnServer + DEFAULT_LOGO)
      const leftOut = picturesLeftOut(stored, sent)
      // What was typed meanwhile would be lost under the answer.
      stored = await withSpinner(saveUserCard(sent, ticket))
      card.value = deepCopy(withoutPictures(stored, leftOut))
      for (const id of leftOut) {
        await deleteCardPicture(id)
        stored = withoutPictures(stored, [id])
      }
      markSaved()
      toastShow('名片保存成功', { duration: 'short' })
      return true
    })

  /** Others see only what is stored, so changes are saved or dropped first. */
  async function checkDataIsChange(): Promise<boolean> {
    if (stored.id && !isDirty.value) return true
    const choice = await showChoice('数据未保存，是否保存？', ['取消', '保存'])
    if (choice === CHOICE.save) return (await saveOrUpdate()) ?? false
    if (choice !== CHOICE.discard || !stored.id) return false
    card.value = deepCopy(stored)
    markSaved()
    return true
  }

  const opening = useSave()
  const withStoredCard = (use: (card: UserCard) => Promise<unknown>) =>
    opening.run(async () => (await checkDataIsChange()) && use(stored))

  async function selectLogo() {
    const [picture] = await addPictures({ ...UPLOAD, max: 1 })
    if (picture) card.value.companyLogo = picture.url
  }

  async function uploaderUserCardImg() {
    const max = MAX_CARD_PICTURES - card.value.subsidiaryList.length
    const pictures = await addPictures({ ...UPLOAD, max })
    card.value.subsidiaryList.push(...pictures.map(({ url }) => ({ imgUrl: url })))
  }

  return { card, saving, saveOrUpdate, withStoredCard, selectLogo, uploaderUserCardImg }
}
