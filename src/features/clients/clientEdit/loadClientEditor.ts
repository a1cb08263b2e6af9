import { setting } from '@/domain/company/settings'
import { AppContext } from '@/foundation/core/appContext'
import { toastShow } from '@/foundation/platform'
import { getCompanyStorePage } from '@/domain/company/api'
import { getClient, getGeneralCreditPeriodRule, getTargetInfo, getUserStoreId } from '../api'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { CreditPeriodMode } from '../rules/creditPeriod'
import type { ClientEditParams } from '../room'
import type { Client, ClientVO } from '../types'

/** A client as the editor holds her, with the names of what she refers to. */
export type ClientDraft = ClientVO &
  Partial<
    Pick<Client, 'clientItemName' | 'salerName' | 'storeName' | 'score' | 'phoneDesensitizeFlag'>
  >

async function newClient(clientName = ''): Promise<ClientDraft> {
  const user = AppContext.mainUserInfo
  const [items, storeId, stores] = await Promise.all([
    getClientItems(),
    getUserStoreId(user?.id),
    getCompanyStorePage(1, ''),
  ])
  const item = items.find(({ sysType, priceStatus }) => sysType && !priceStatus) ?? items[0]
  return {
    clientName,
    clientItem: item?.id,
    clientItemName: item?.name,
    userId: user?.id,
    salerName: user?.realName,
    storeId,
    storeName: stores.optionList.find(({ val }) => val === storeId)?.text,
    status: 1,
    discount: 100,
    showOrder: 100,
    creditPeriodMode: CreditPeriodMode.general,
    clientTagRelationVOList: [],
  }
}

export async function loadClientEditor({ id, name }: ClientEditParams) {
  const creditPeriodEnabled = setting('creditPeriodEnabled')
  const [client, generalRule, targetInfo] = await Promise.all([
    id ? getClient(id) : newClient(name),
    creditPeriodEnabled ? getGeneralCreditPeriodRule() : undefined,
    id ? getTargetInfo(id).catch(() => null) : undefined,
  ])
  if (targetInfo === null) toastShow('获取短信称谓失败！')
  const draft: ClientDraft = client
  return { client: draft, creditPeriodEnabled, generalRule, targetInfo }
}

export type LoadedClient = Awaited<ReturnType<typeof loadClientEditor>>
