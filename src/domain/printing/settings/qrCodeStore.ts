import { getShopAddress } from '@/foundation/services/sharing/shopLinks'
import { AppContext } from '@/foundation/core/appContext'
import { OrderType } from '@/foundation/core/constants/orderType'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getUserQrcodeConfigs, saveOrUpdateUserQrcode } from '../api'
import type { QrCodeSetting } from '../types'
import {
  type CompanyLinks,
  emptySetting,
  fromQrcodeShops,
  initializeQRCode,
  toQrcodeShops,
  withPictureOf,
} from './qrCodeRules'

const isSetting = (value: unknown): value is QrCodeSetting =>
  isRecord(value) && Array.isArray(value.text) && Array.isArray(value.qrCodedescrip)

const settingOf = (orderType: number) =>
  remembered(`PrintQRCode${orderType}`, { for: 'device', as: isSetting })

const storedSettings = () =>
  new Map(OrderType.typeOfQRCode.map((type) => [type, settingOf(type).value]))

export const carriesQrCodes = (orderType: number) =>
  OrderType.typeOfQRCode.some((type) => type === orderType)

export const hasOrderCode = (orderType: number) =>
  orderType === OrderType.saleOrder || orderType === OrderType.saleReturnOrder

export function companyLinks(): CompanyLinks {
  const cid = AppContext.mainUserInfo?.cid ?? 0
  return {
    album: `${ServerConfig.cloudServer}/bms/zel/jump.ac?cid=${cid}&p=1001`,
    shop: getShopAddress(cid),
  }
}

/** Rebuilds the phone's settings from the codes that the user has saved, or else from the seeds. */
export async function dealUserQrcode(before = storedSettings()): Promise<void> {
  const saved = await getUserQrcodeConfigs()
  for (const orderType of OrderType.typeOfQRCode) {
    const setting =
      saved.length === 0
        ? initializeQRCode(hasOrderCode(orderType), companyLinks())
        : fromQrcodeShops(saved.filter(({ type }) => type === orderType))
    settingOf(orderType).value = withPictureOf(before.get(orderType), setting)
  }
}

/** After a sign-in. Even if it fails, no code of the account before gets onto a receipt. */
export function loadUserQrcodes(): Promise<void> {
  const before = storedSettings()
  for (const orderType of OrderType.typeOfQRCode) settingOf(orderType).value = undefined
  return dealUserQrcode(before)
}

/** Asks the back end only when that has failed at sign-in. */
export async function getQrCodeSetting(orderType: number): Promise<QrCodeSetting | undefined> {
  if (!carriesQrCodes(orderType)) return undefined
  if (!settingOf(orderType).value) await dealUserQrcode()
  return settingOf(orderType).value
}

/** As the back end has it now: the user may have changed her codes on another phone. */
export async function readQrCodeSetting(orderType: number): Promise<QrCodeSetting> {
  await dealUserQrcode()
  return settingOf(orderType).value ?? emptySetting()
}

/**
 * A save replaces the codes of all order types, so the others go along as they are now. Without them
 * their seeds would be gone at the next sign-in.
 */
export async function saveQrCodeSetting(orderType: number, setting: QrCodeSetting): Promise<void> {
  await dealUserQrcode()
  const rows = OrderType.typeOfQRCode.flatMap((type) => {
    const current = type === orderType ? setting : settingOf(type).value
    return current ? toQrcodeShops(type, current) : []
  })
  await saveOrUpdateUserQrcode(rows)
  settingOf(orderType).value = setting
}
