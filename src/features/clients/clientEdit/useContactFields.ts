import { computed, reactive, ref, watch, watchEffect } from 'vue'
import { pickContact } from '@/foundation/services'
import { intelligenceClipBoardPaste } from '@/foundation/services/address/pasteAddress'
import {
  INTERNATIONALCODES,
  type InternationalCode,
} from '@/foundation/core/constants/internationalCodes'
import { device } from '@/foundation/core/device'
import { setAliLogByParams } from '@/foundation/core/log/usageLog'
import { getAreaByCode } from '@/foundation/core/places/areas'
import { dealAreaCode, getSearchInternationalCodes } from '@/foundation/core/places/diallingCodes'
import { isValidCellPhoneNo } from '@/foundation/core/text/validation'
import { defineWindow } from '@/foundation/platform'
import { choosePaged, pickArea } from '@/foundation/widgets'
import { areaFields, fieldsOfContact, fieldsOfPaste, splitCellphone } from '../rules/clientDraft'
import type { ClientVO } from '../types'
import type { ClientDraft } from './loadClientEditor'

const confirmPaste = defineWindow(() => import('./PastedAddress.vue'))

export const areaIdsOf = (client: ClientVO) => [client.provinceId, client.cityId, client.countyId]

/** Her mobile number and area, and the ways to fill them in without typing. */
export function useContactFields(client: ClientDraft) {
  const storedNumber = client.id ? client.cellphone : undefined
  const mobile = reactive(splitCellphone(client.cellphone))
  watch(
    mobile,
    ({ prefix, number }) => (client.cellphone = number.trim() && prefix + number.trim()),
  )

  /** What came in by an import may be of any form, and must not hold up other changes. */
  const mobileRule = (number: string) =>
    client.cellphone !== storedNumber &&
    !isValidCellPhoneNo(number, mobile.prefix, true) &&
    '请输入正确的手机号'

  /** The back end would take such a number for a masked one, and keep the old. */
  const phoneRule = (phone: string) =>
    !client.phoneDesensitizeFlag && phone.includes('*') && '电话号码不能包含*'

  async function chooseDiallingCode() {
    const region = await choosePaged<InternationalCode>({
      title: '选择国家和地区代码',
      placeholder: '请输入国家和地区名称/代码',
      load: async (_, words) => ({ rows: getSearchInternationalCodes(words), total: 1 }),
      key: ({ text }) => text,
      text: ({ text }) => text,
      note: ({ code }) => code,
      selected: INTERNATIONALCODES.find(({ val }) => val === mobile.prefix)?.text,
    })
    if (region) mobile.prefix = region.val
  }

  const areaText = ref('')
  watchEffect(async () => {
    areaText.value = (await getAreaByCode(areaIdsOf(client))).join(' ').trim()
  })

  const setArea = (ids: readonly string[]) => Object.assign(client, areaFields(ids))

  async function chooseArea() {
    const area = await pickArea(areaIdsOf(client))
    if (area) setArea(area.areaDataId)
  }

  function fill({ cellphone, phone, ...others }: Partial<ClientVO>) {
    Object.assign(client, others)
    if (client.phoneDesensitizeFlag) return
    if (cellphone) Object.assign(mobile, splitCellphone(cellphone))
    if (phone) client.phone = phone
  }

  async function getContact() {
    const contact = await pickContact()
    if (contact) fill(fieldsOfContact(contact, device.platform === 'ios'))
  }

  async function pasteAddress() {
    setAliLogByParams('ADDRESS_PARSE', 'ClientEditCtrl')
    const pasted = await intelligenceClipBoardPaste()
    const confirmed = pasted && (await confirmPaste({ pasted }))
    if (confirmed) fill(fieldsOfPaste(confirmed))
  }

  return {
    mobile,
    areaCode: computed(() => dealAreaCode(mobile.prefix)),
    mobileRule,
    phoneRule,
    chooseDiallingCode,
    areaText,
    chooseArea,
    clearArea: () => setArea([]),
    getContact,
    pasteAddress,
  }
}
