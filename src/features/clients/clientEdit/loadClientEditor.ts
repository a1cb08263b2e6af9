/*
 * Gathers everything the client editor needs before it opens, for an existing client or for a new
 * one with defaults. The requests run side by side, and those that depend on the client or the
 * user's terms wait on a shared promise instead of asking twice. A client or user terms that
 * cannot be read make the whole load fail, while most other parts may be absent. The result keeps
 * a failed read apart from an empty value, so that the editor does not write over what it has not
 * seen.
 */
import { setting } from '@/domain/company/settings'
import { getClientDeliveryInfo } from '@/domain/documents/delivery/deliveries'
import { SELF_PICK_UP } from '@/domain/documents/rules/delivery'
import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { toastShow } from '@/foundation/platform'
import { getClient, getGeneralCreditPeriodRule, getTargetInfo, getUserTerms } from '../api'
import { getOwnerNames } from '../names'
import { getHeldTags } from '../tags/heldTags'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { CreditPeriodMode } from '../rules/creditPeriod'
import { getReferrer } from './referrerApi'
import type { ClientEditParams } from '../additions'
import type { Client, ClientVO } from '../types'
import { getClientExtraAndRoute } from './usePlace'

/** A client as the editor holds her, with the names of what she refers to. */
export type ClientDraft = ClientVO &
  Partial<Pick<Client, 'clientItemName' | 'score' | 'memberId' | 'creditPeriodInfo'>> & {
    salerName?: string
    storeName?: string
  }

async function newClient(clientName: string, storeId: number | ''): Promise<ClientDraft> {
  const user = AppContext.mainUserInfo
  // Failed client items become an empty list, so the draft then opens without a clientItem.
  const [items = [], { storeName }] = await Promise.all([
    unlessFailed(getClientItems()),
    getOwnerNames({ storeId }),
  ])
  // Takes the first item with a sysType and no priceStatus, and otherwise simply the first of the
  // list.
  const item = items.find(({ sysType, priceStatus }) => sysType && !priceStatus) ?? items[0]
  return {
    clientName,
    clientItem: item?.id,
    clientItemName: item?.name,
    userId: user?.id,
    salerName: user?.realName,
    storeId,
    storeName,
    status: 1,
    discount: 100,
    showOrder: 100,
    creditPeriodMode: CreditPeriodMode.general,
  }
}

const withOwnerNames = async (client: Client): Promise<ClientDraft> => ({
  ...client,
  ...(await getOwnerNames(client)),
})

export async function loadClientEditor({ id, name = '' }: ClientEditParams) {
  const creditPeriodEnabled = setting('creditPeriodEnabled')
  const userTerms = getUserTerms(AppContext.mainUserInfo?.id)
  // Left undefined for a new client. For an existing one, the names and the tags both chain on
  // this promise, so she is requested only once here.
  const record = id ? getClient(id) : undefined
  // The names on the left match the promises by position, so an entry added or moved on one side
  // needs the same on the other.
  const [
    { noEditDefaultDiscount },
    client,
    tags,
    generalRule,
    targetInfo,
    place,
    delivery,
    referrer,
  ] = await Promise.all([
    userTerms,
    record
      ? record.then(withOwnerNames)
      : userTerms.then(({ storeId }) => newClient(name, storeId)),
    record ? unlessFailed(record.then(getHeldTags)) : [],
    creditPeriodEnabled ? getGeneralCreditPeriodRule().catch(() => null) : undefined,
    id ? getTargetInfo(id).catch(() => null) : undefined,
    getClientExtraAndRoute(id),
    id ? unlessFailed(getClientDeliveryInfo(id)) : SELF_PICK_UP,
    id ? unlessFailed(getReferrer(id)) : undefined,
  ])
  // null means that the read failed, and undefined that a new client has no target yet. Only the
  // failure is told to the user, and saveSmsTarget relies on the same difference.
  if (targetInfo === null) toastShow('获取短信称谓失败！')
  return {
    client,
    tags,
    noEditDefaultDiscount,
    creditPeriodEnabled,
    generalRule,
    targetInfo,
    place,
    delivery,
    referrer,
  }
}

export type LoadedClient = Awaited<ReturnType<typeof loadClientEditor>>
