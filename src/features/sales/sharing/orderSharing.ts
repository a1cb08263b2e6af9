import { AppContext } from '@/foundation/core/appContext'
import { saveBusinessConfig } from '@/foundation/core/commonDataInterface'
import { setLog } from '@/foundation/core/log'
import { type BusinessConfig, ServerConfig } from '@/foundation/core/serverConfig'
import {
  currentState,
  defineWindow,
  showConfirm,
  toastShow,
  whileHere,
} from '@/foundation/platform'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'
import { shareSnUrl } from '@/foundation/services/sharing/shareLinks'
import { inviteClient } from '@/features/clients/inviteClient'
import { directShareWay, mainShareWay, type OrderWay } from '../rules/sharing/shareWay'
import { shareGoodsMiniProgram, shareTavrelOrderDetail } from './orderCards'
import type { SharedOrder } from './types'

/** Invites the order's client to follow the shop. */
async function memberClient(order: SharedOrder): Promise<void> {
  const { clientId, clientName, cellPhone } = order.detail.order
  if (clientName && clientId) {
    return inviteClient({ id: clientId, clientName, cellphone: cellPhone })
  }
  const message = '温馨提示匿名客户无法邀请关注，请选择分享单据！'
  const buttons = ['关闭', '分享单据'] as const
  if (await showConfirm(message, { title: '温馨提示', buttons }))
    await shareTavrelOrderDetail(order)
}

const openShareWay = defineWindow(() => import('./ShareWayWindow.vue'))
const openPageKind = defineWindow(() => import('./PageKindWindow.vue'))

/** The first version of a company's mini program that shows a shared order. */
const ORDERS_SINCE = { version: '2.7.7' }

export const shareWebPage = ({ ordersSn, type }: SharedOrder) => shareSnUrl(ordersSn, type)

const SHARES: Record<OrderWay, (order: SharedOrder) => Promise<unknown>> = {
  web: shareWebPage,
  serviceCard: shareTavrelOrderDetail,
  publicCard: (order) => shareGoodsMiniProgram(order),
}

/** A choice that could not be saved still holds until the settings are read again. */
async function keep(changes: BusinessConfig): Promise<void> {
  ServerConfig.businessConfigValue = { ...ServerConfig.businessConfigValue, ...changes }
  try {
    await saveBusinessConfig(changes, { ignoreError: true })
  } catch {
    toastShow('服务器开了个小差！')
  }
}

const kindOfMiniProgram = async (query?: { version: string }) =>
  (await getBrdMiniProgramState(query)) ? 'deposit' : 'common'

/** Asks whether to share the order or to invite its client, and may keep the choice. */
async function showShareTavrelPopup(order: SharedOrder): Promise<void> {
  const answer = await openShareWay()
  if (!answer) return
  const { orderShareType, isDefault } = answer
  const sharesOrder = orderShareType === 'shareOrder'
  const way = directShareWay(ServerConfig.businessConfigValue)

  async function keepChoice() {
    if (!sharesOrder) return keep({ orderShareType })
    const wxaType = await kindOfMiniProgram()
    return keep({ orderShareType, wxaType, shareElectronicTicket: wxaType })
  }
  const kept = isDefault ? keepChoice() : undefined
  if (sharesOrder) {
    setLog(currentState(), 'share_order', '点击直接分享单据')
    await (way === 'own' ? shareGoodsMiniProgram(order, true) : SHARES[way](order))
  } else {
    setLog(currentState(), 'sale_client_attention', '单据中点击邀请客户关注')
    await memberClient(order)
  }
  await kept
}

/** The main share action: the way follows from the user's settings. */
export async function shareSaleDetail(order: SharedOrder): Promise<void> {
  setLog(currentState(), 'share_bill', '分享单据')
  const way = mainShareWay(ServerConfig.businessConfigValue, AppContext.mainUserInfo?.createTime)
  if (way === 'ask') return showShareTavrelPopup(order)
  if (way === 'invite') return memberClient(order)
  if (way !== 'released') return void (await SHARES[way](order))
  const isReleased = await whileHere(getBrdMiniProgramState(ORDERS_SINCE))
  await shareGoodsMiniProgram(order, isReleased)
}

/** Through a mini program, which becomes the user's way to share, or as the plain web page. */
export async function showShareSaleDetailPopup(order: SharedOrder): Promise<void> {
  async function modalShareMiniProgram() {
    const wxaType = await whileHere(kindOfMiniProgram(ORDERS_SINCE))
    await shareGoodsMiniProgram(order, wxaType === 'deposit')
    await keep({ wxaType, shareElectronicTicket: wxaType, orderShareType: 'eachTime' })
  }
  if (await openPageKind({ shareMiniProgram: modalShareMiniProgram })) await shareWebPage(order)
}

/** As a card of the service mini program, which becomes the user's way to share. */
export async function shareTavrelProgram(order: SharedOrder): Promise<void> {
  const chosen = { wxaType: 'wxaType', orderShareType: 'eachTime' }
  const kept = keep(chosen).then(async () =>
    keep({ ...chosen, shareElectronicTicket: await kindOfMiniProgram() }),
  )
  await shareTavrelOrderDetail(order)
  await kept
}
