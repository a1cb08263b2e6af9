/*
 * Drives the form for the return address: it edits a copy, checks it, merges it with what is
 * stored meanwhile, and saves or deletes it. The area comes from setArea, which a pasted address
 * uses too, so the three ids change together. Saving and deleting share one run, and both close
 * the window only after success.
 */
import { computed, reactive } from 'vue'
import { isRequestFailure } from '@/foundation/core/http'
import { setAliLogByParams } from '@/foundation/core/log'
import { missingAreaLevel } from '@/foundation/core/places/addressTexts'
import { areaFields, areaIdsOf, type AreaFields } from '@/foundation/core/places/areaFields'
import { getAreaByCode, loadAreas } from '@/foundation/core/places/areas'
import {
  keepBoth,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useWindow,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { confirmPastedAddress } from '@/foundation/services/address/pasteAddress'
import { useUnsavedGuard } from '@/foundation/widgets'
import type { ReturnAddress } from '../settingsTypes'
import {
  deleteReturnAddress,
  getReturnAddress,
  NO_ADDRESS,
  saveReturnAddress,
} from './returnAddressApi'

const alertWith = (message: string) => showAlert(message, { button: '确认' })

/**
 * These four fields go to keepBoth as one group, since a province from one edit with a street from
 * another would name a place that nobody entered.
 */
const PLACE = [
  ...(['sellerRecipientProvincesId', 'sellerRecipientCityId', 'sellerRecipientCountyId'] as const),
  'sellerToPoint' as const,
]

const areaOf = (address: ReturnAddress): AreaFields => ({
  provinceId: address.sellerRecipientProvincesId,
  cityId: address.sellerRecipientCityId,
  countyId: address.sellerRecipientCountyId,
})

export function useReturnAddress(known: ReturnAddress | undefined, close: () => void) {
  // The form changes a copy. Writing through to opened would spoil the base that toStore compares
  // with, and could alter the shared NO_ADDRESS.
  const opened = known ?? NO_ADDRESS
  const address = reactive({ ...opened })
  useUnsavedGuard(() => address)
  const area = computed(() => areaOf(address))

  // Levels left out become '', so choosing only a province clears the city and county of the
  // earlier choice.
  function setArea({ provinceId = '', cityId = '', countyId = '' }: AreaFields) {
    address.sellerRecipientProvincesId = provinceId
    address.sellerRecipientCityId = cityId
    address.sellerRecipientCountyId = countyId
  }

  async function paste() {
    setAliLogByParams('ADDRESS_PARSE', 'BrdReturnOrderEditCtrl')
    const pasted = await confirmPastedAddress({ name: '收件人', phone: '联系电话' })
    if (!pasted) return
    const { provinceCode, cityCode, areaCode, name, phone, detail } = pasted
    setArea(areaFields([provinceCode, cityCode, areaCode]))
    address.sellerRecipientName = name
    address.sellerCellphone = phone
    address.sellerToPoint = detail
  }

  /** What is missing, and whether it is told in an alert. */
  async function findGap(): Promise<[message: string, isAlert?: boolean] | undefined> {
    if (!address.sellerRecipientName.trim()) return ['收件人不能为空', true]
    if (!address.sellerCellphone.trim()) return ['收件人联系电话不能为空', true]
    if (!area.value.provinceId) return ['地区不能为空', true]
    // The area list is loaded only after the simple checks have passed. Its ids are text, hence
    // the String() in the comparison.
    const areas = await loadAreas()
    const isKnown = areas.some(({ id }) => id === String(area.value.provinceId))
    const problem = isKnown ? missingAreaLevel(areas, areaIdsOf(area.value)) : '地区省份不能为空'
    if (problem) return [problem]
    return address.sellerToPoint.trim() ? undefined : ['请完善收件人地址', true]
  }

  const { saving, run } = useSave()
  useWindow().beforeDismiss(async () => !saving.value)

  /** A colleague may have entered or changed it since it was opened. */
  async function toStore(): Promise<ReturnAddress> {
    const stored = await whileHere(getReturnAddress())
    // Takes what was opened as the base for the stored record and the form. With nothing stored,
    // the form goes as it is.
    const whole = stored ? await keepBoth(stored, opened, address, [PLACE]) : address
    // The area text is built again from the merged ids, because the merge may have taken another
    // area than the form shows.
    const names = await getAreaByCode(areaIdsOf(areaOf(whole)))
    return { ...whole, sellerRecipientArea: names.join('') }
  }

  const saveTakeDelivery = () =>
    run(async () => {
      // No gap comes back as undefined, which the empty array turns into two undefined values.
      const [gap, isAlert] = (await findGap()) ?? []
      if (gap) return isAlert ? alertWith(gap) : toastShow(gap)
      const verb = address.id ? '更新' : '新增'
      try {
        const whole = await toStore()
        await withSpinner(saveReturnAddress(whole))
      } catch (error) {
        // Only a failed request is told as a failed save; other errors go on to the caller. Either
        // way the window stays open with what was typed.
        if (!isRequestFailure(error)) throw error
        return alertWith(`${verb}失败`)
      }
      toastShow(`${verb}成功`)
      close()
    })

  const deleteDeliverySender = () =>
    run(async () => {
      if (!address.id) return toastShow('没有收货信息，无法删除')
      const buttons = ['取消', '确认删除'] as const
      if (!(await showConfirm('确认删除售后收货地址？', { buttons, danger: true }))) return
      // If this throws, the toast and the closing below are skipped.
      await deleteReturnAddress(address.id)
      toastShow('删除成功')
      close()
    })

  return { address, area, setArea, paste, saving, saveTakeDelivery, deleteDeliverySender }
}
