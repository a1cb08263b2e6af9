/*
 * Runs the address window: one part keeps the map, its search results and the chosen place, the
 * other the form that is handed back on saving. A chosen place travels from the map into the form,
 * while a typed address travels the other way and moves the map. Position fixes, searches and
 * lookups overlap, so late answers are checked against the current state before they count.
 * Closing with a result requires the area to pass its check first.
 */
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { remembered } from '@/foundation/core/remembered'
import { setAliLogByParams } from '@/foundation/core/log/usageLog'
import {
  getAddressName,
  missingAreaLevel,
  spellAddress,
} from '@/foundation/core/places/addressTexts'
import { areaFields, areaIdsOf } from '@/foundation/core/places/areaFields'
import { loadAreas } from '@/foundation/core/places/areas'
import { pointOf, type Point } from '@/foundation/core/places/points'
import { toastShow } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getAddressLngLat, mapSearch } from '../map/mapService'
import { areaOfPlace, makeFormattedAddress, type Place } from '../map/places'
import { usePositioning } from '../map/position'
import { usePin } from '../map/usePin'
import type { AddressForm, EditAddressResult } from './editAddress'
import { confirmPastedAddress } from './pasteAddress'

const BLANK: AddressForm = {
  ...areaFields([]),
  address: '',
  lng: '',
  lat: '',
  clientName: '',
  cellphone: '',
}

/** The map with its list of places. Nothing here changes the form. */
function usePlaces() {
  const pin = usePin()
  const { isLocating, getCurrentPosition, stop } = usePositioning()
  const keyword = ref('')
  const here = shallowRef<Place>()
  const found = shallowRef<Place[]>([])
  const chosen = shallowRef<Place>()
  const places = computed(() => (here.value ? [here.value, ...found.value] : found.value))
  /** The user has asked for her position and waits for it. */
  let isAwaited = false

  // Replies may arrive out of order. If search 1 answers after search 2 has begun, its number no
  // longer matches and its result is dropped. Empty words take a number too, so clearing the
  // keyword also discards a search under way.
  let latestSearch = 0
  async function search(words: string) {
    const attempt = ++latestSearch
    const result = words ? await mapSearch(words) : []
    if (attempt !== latestSearch) return
    found.value = result
    chosen.value = undefined
  }
  watch(keyword, search)

  const bubble = computed(() => {
    const { formatted_address: text, addressComponent } = pin.details.value ?? {}
    return text ? { title: addressComponent?.address ?? '', text } : undefined
  })

  // The list is searched by the address found at the point. Without details the former list stays.
  async function lookAround(point: Point) {
    const details = await pin.moveTo(point)
    if (details) void search(details.formatted_address ?? '')
    return details
  }

  async function locate(isAsked: boolean) {
    isAwaited = isAsked
    const point = await getCurrentPosition()
    // A late fix must not replace the places that she has searched for meanwhile.
    const show = keyword.value && !isAsked ? pin.moveTo : lookAround
    // Without a point, details or an address text, the previous entry for her own position stays
    // in the list.
    if (!point || !(await show(point)) || !bubble.value) return
    const { title: name, text: address } = bubble.value
    here.value = { name, address, lonlat: `${point.lng},${point.lat}` }
  }
  void locate(false)

  /** Where she has taken the map herself, a late fix does not take it away. */
  function visit(point: Point) {
    stop()
    return lookAround(point)
  }

  /** Gives the place's point and what lies there. */
  async function choose(place: Place) {
    // Undefined tells the caller to leave the form alone, so tapping the chosen place again does
    // not overwrite what she has edited since.
    if (place === chosen.value) return undefined
    if (isAwaited && isLocating.value) return void toastShow('正在定位中，请稍后...')
    // A place at "120.1,30.2" gives lng "120.1" and lat "30.2", both as texts.
    const [lng = '', lat = ''] = place.lonlat.split(',')
    const point = pointOf(lng, lat)
    if (!point) return undefined
    stop()
    // Set before the wait, so that an address lookup finishing meanwhile sees the choice and does
    // not move the map away.
    chosen.value = place
    const details = await pin.moveTo(point)
    if (details) return { lng, lat, component: details.addressComponent ?? {} }
    // The pin has another point by now, so this failure must neither clear a newer choice nor show
    // a message.
    if (pin.point.value !== point) return undefined
    chosen.value = undefined
    return void toastShow('获取地址失败，请重试或直接填写')
  }

  const map = { point: pin.point, bubble, isLocating, keyword, places, here, chosen }
  return { ...map, locate, visit, choose }
}

/** Whether a pasted text also fills name and number. */
const isSyncOtherClinetInfo = remembered('isSyncOtherClinetInfo_', {
  for: 'user',
  as: ['1', '0'],
  usual: true,
})

export function useAddressPopup(
  params: Sent<AddressForm>,
  isPhoneLocked: boolean,
  close: (result: EditAddressResult) => void,
) {
  const form = reactive(filled<AddressForm>(BLANK, params))
  const map = usePlaces()
  useUnsavedGuard(() => form)

  async function selectAddress(place: Place) {
    const found = await map.choose(place)
    if (!found) return
    const { lng, lat, component } = found
    const area = areaOfPlace(await loadAreas(), component)
    // Replaces area, address and coordinates together; name and number stay as they are.
    Object.assign(form, area, { address: makeFormattedAddress(component), lng, lat })
  }

  /** Takes the map to what was typed, so that the place can be chosen from the list. */
  async function clientAddressChange() {
    const { address } = form
    const point = address.trim() && (await getAddressLngLat(await getAddressName(form)))
    // The map moves only if the address is still the one looked up and no place is chosen.
    if (point && form.address === address && !map.chosen.value) await map.visit(point)
  }

  async function paste() {
    setAliLogByParams('ADDRESS_PARSE', 'ClientEditCtrl')
    const pasted = await confirmPastedAddress()
    if (!pasted) return
    const { provinceCode, cityCode, areaCode, detail, name, phone } = pasted
    Object.assign(form, areaFields([provinceCode, cityCode, areaCode]), { address: detail })
    if (!isSyncOtherClinetInfo.value) return
    form.clientName = name
    // A locked number survives the paste, though the name is still replaced.
    if (!isPhoneLocked) form.cellphone = phone
  }

  async function saveClientAddress() {
    const problem = missingAreaLevel(await loadAreas(), areaIdsOf(form))
    if (problem) return toastShow(problem)
    // The form is copied, so the receiver does not hold the window's reactive object.
    close({ ...form, addressDetail: await spellAddress(form) })
  }

  const actions = { selectAddress, clientAddressChange, paste, saveClientAddress }
  return { form, map: reactive(map), isSyncOtherClinetInfo, ...actions }
}
