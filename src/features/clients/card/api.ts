/*
 * Loads, saves and illustrates a user's business card. Profile data comes from the main back end
 * through `diraServices.post`, while the card itself lives on the cloud server and its code on
 * another. Replies that hold a card pass through `toCard`, so callers get the same complete shape
 * whether the card is stored or only offered.
 */
import { AppContext } from '@/foundation/core/appContext'
import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
} from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { sentPicture } from '@/foundation/services/pictures/addresses'
import type { MiniProgramKind, UserCard, UserInfo } from './types'

const CARD_NOT_LOADED = '获取名片详情失败'
const CARD_NOT_SAVED = '信息保存失败，请检查网络'

const onCloud = (action: string) => `${ServerConfig.cloudServer}/bms/zel/userCard/${action}.ac`

/**
 * Lays what was sent over blanks, so that a card with few members still has its texts and a list
 * of pictures that can be counted and added to.
 */
function toCard(userId: number, sent: Sent<UserCard>): UserCard {
  const company = { companyName: '', companyLogo: '', address: '', profile: '' }
  const person = { userId, userName: '', cellphone: '' }
  return filled<UserCard>({ ...company, ...person, subsidiaryList: [] }, sent)
}

/** A card as it starts, from what is known of the user and her company. */
export async function getFirstCard(): Promise<UserCard> {
  // A failed request ends as undefined, so it meets the same error below as a reply without an
  // object.
  const reply = await diraServices
    .post<Envelope<UserInfo>>('/admin/pubuser/getUserInfo.ac', undefined, {
      ignoreError: true,
    })
    .catch(() => undefined)
  if (!reply?.object) throw new RequestError('refused', { message: CARD_NOT_LOADED })
  const { userVO, companyVO } = reply.object
  // Without an id in the reply the signed-in user's is taken, and 0 as the last resort. The result
  // has no `id`, which marks it as not yet stored.
  return toCard(userVO?.id ?? AppContext.mainUserInfo?.id ?? 0, {
    userName: userVO?.realName,
    cellphone: userVO?.cellphone,
    communicateNo: userVO?.cellphone,
    companyName: companyVO?.comName,
    companyLogo: companyVO?.logo,
    address: companyVO?.address,
    telephone: companyVO?.phone,
  })
}

/** Nothing for a user who has none. */
export async function getUserCard(userId: number): Promise<UserCard | undefined> {
  const reply = await diraServices.fullPathHttpPost<Envelope<UserCard>>(
    onCloud('getUserCardDetail'),
    undefined,
    { params: { userId } },
  )
  const sent = accepted(reply, `${CARD_NOT_LOADED}。`)
  return sent ? toCard(userId, sent) : undefined
}

export async function saveUserCard(card: UserCard, ticket: SaveTicket): Promise<UserCard> {
  const reply = await diraServices.fullPathHttpPost<Envelope<UserCard>>(
    onCloud('saveOrUpdate'),
    card,
    { ticket },
  )
  const sent = accepted(reply, CARD_NOT_SAVED)
  // An accepted reply without a card still counts as refused, because the caller goes on with the
  // returned card as the stored one.
  if (!sent) throw new RequestError('refused', { message: reply.content || CARD_NOT_SAVED })
  return toCard(card.userId, sent)
}

export async function deleteCardPicture(id: number): Promise<void> {
  const address = onCloud('deleteSubsidiary')
  const reply = await diraServices.fullPathHttpPost<Envelope>(address, undefined, {
    params: { id },
  })
  accepted(reply, '图片删除失败')
}

/** The mini-program code of the card's page, as a data URL. */
export async function getCardCode({ cid, id }: UserCard, kind: MiniProgramKind) {
  const reply = await diraServices.fullPathHttpPost<Envelope<{ base64: string }>>(
    `${ServerConfig.webCvoServer}/zsm/userCard/${cid}/${kind}/createWxaQrcodeBase64.ac`,
    undefined,
    { params: { cardId: id }, ignoreError: true },
  )
  // A reply without a picture gives undefined instead of an error, so the caller can show the card
  // without its code.
  const base64 = reply.object?.base64
  return base64 ? sentPicture(base64) : undefined
}
