/*
 * Runs the screen that sets how buyers pay and to which warehouse and account each way leads.
 * usePayments joins the places, the QR picture and the settings by store around one config.
 * Loading fills them and keeps a snapshot in opened; saving reads the stored settings again,
 * merges the edits against that snapshot, sends the whole record and loads once more. Picture
 * changes take effect at once and are not part of the save.
 */
import { reactive, ref, shallowRef } from 'vue'
import { isEqual } from '@/foundation/core/collections/records'
import { isRequestFailure, StatusCode } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import {
  defineWindow,
  keepBoth,
  showAlert,
  toastShow,
  useLoad,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { openCameraRoll, startCamera } from '@/foundation/services/pictures/camera'
import { showActions, useUnsavedGuard } from '@/foundation/widgets'
import {
  hasOwnPlace,
  hasStoreSettings,
  PAY_METHODS,
  PAY_TYPES,
  storePayRows,
  toStorePayConfigs,
  type PayMethod,
  type StorePayRow,
} from '../rules/payDefaults'
import type { ShopPayConfig } from '../settingsTypes'
import { deleteQrPicture, getPayConfig, savePayConfig, uploadQrPicture } from './api'
import { usePayPlaces } from './payPlaces'

const openStorePays = defineWindow(() => import('./StorePayWindow.vue'))

/**
 * Pairs such as codDefaultStorehouseId with codDefaultAccountId. toStore gives them to keepBoth as
 * groups, because an account only makes sense with the warehouse it was chosen for.
 */
const PLACES = PAY_METHODS.map(
  (method) => [`${method}DefaultStorehouseId`, `${method}DefaultAccountId`] as const,
)

/**
 * Takes the keys that end in Switch, so an entry of PAY_WAYS naming another field does not
 * compile.
 */
type PaySwitch = Extract<keyof ShopPayConfig, `${string}Switch`>

interface PayWay {
  title: string
  key: PaySwitch
  label: string
  hint?: string
  method?: PayMethod
}

/** How a buyer can pay. One with a method leads its orders to a warehouse and an account. */
export const PAY_WAYS: readonly PayWay[] = [
  { title: '线下支付', key: 'codSwitch', label: '货到付款', method: 'cod' },
  { title: '微信支付', key: 'wxpaySwitch', label: '微信支付', method: 'wxpay' },
  {
    title: '微信转账',
    key: 'wechatQrcodeTransferSwitch',
    label: '扫码转账',
    hint: '顾客扫您的微信收款码转账',
    method: 'wechatQrcode',
  },
  {
    title: '余额支付',
    key: 'balanceSwitch',
    label: '余额支付',
    hint: '顾客用预存的余额付款',
    method: 'balance',
  },
  { title: '支付宝', key: 'alipaySwitch', label: '支付宝支付' },
]

type Names = Awaited<ReturnType<ReturnType<typeof usePayPlaces>['nameOf']>>

function useQrPicture() {
  // A shallowRef notices only a new array, so the list is replaced and not changed in place.
  const imgList = shallowRef<{ url: string }[]>([])

  async function choosePhoto() {
    const way = await showActions([
      !isShowScannerMode() && { text: '拍 照', pick: startCamera },
      { text: '从相册中选择', pick: async () => (await openCameraRoll())[0] },
    ])
    // Backing out of the menu, the camera or the album leaves no photo, and the present picture
    // stays.
    const photo = await way?.pick()
    const picture = photo ? await uploadQrPicture(photo) : undefined
    if (!picture?.url) return
    // There is one QR picture, so a new one takes the place of the old.
    imgList.value = [{ url: picture.url }]
    toastShow('图片上传成功！')
  }

  async function delRelImg() {
    const { statusCode, content } = await withSpinner(deleteQrPicture())
    // The envelope is not unwrapped before this, so success must be checked here. On a refusal the
    // picture stays on the screen.
    if (statusCode === StatusCode.success) imgList.value = []
    toastShow(content || (statusCode === StatusCode.success ? '删除成功' : '删除失败'))
  }
  return { imgList, choosePhoto, delRelImg }
}

/** The setting of a payment by store. Its rows live as long as the screen, until they are saved. */
function useStorePays(config: () => Sent<ShopPayConfig>, places: ReturnType<typeof usePayPlaces>) {
  // Undefined means that the stores could not be read, while an empty array means that there are
  // none. buildLstStorePayConfig works differently for the two.
  const stores = shallowRef<Awaited<ReturnType<typeof places.loadStores>>>()
  const storePayEnabled = reactive<Partial<Record<PayMethod, boolean>>>({})
  // Holds only tables that were edited. An undefined entry makes rowsOf derive the rows from the
  // stored settings.
  const tables = reactive<Partial<Record<PayMethod, StorePayRow[]>>>({})

  const rowsOf = (method: PayMethod) =>
    tables[method] ?? storePayRows(stores.value ?? [], config().lstStorePayConfig ?? [], method)

  // Reads the config, so new settings must be in place before it is called. It also forgets the
  // edited tables.
  function reset() {
    for (const method of PAY_METHODS) {
      storePayEnabled[method] = hasStoreSettings(config(), method)
      tables[method] = undefined
    }
  }

  function onStorePayEnabledChange(method: PayMethod, isOn = false) {
    storePayEnabled[method] = isOn
    // Turning it on again starts from what is stored.
    if (!isOn && hasOwnPlace(tables[method])) tables[method] = undefined
  }

  async function showStorePayModal(method: PayMethod) {
    // Loads only while there are no stores, so a load that failed is tried again at the next
    // opening.
    stores.value ??= await whileHere(places.loadStores())
    if (!stores.value) return toastShow('门店加载失败，请稍后重试')
    const rows = await openStorePays({ rows: rowsOf(method), places })
    // A window closed without an answer leaves the earlier rows as they were.
    if (rows) tables[method] = rows
  }

  /** Where the stores could not be read, what is stored goes back unchanged. */
  function buildLstStorePayConfig() {
    const { lstStorePayConfig: stored } = config()
    // Only methods that are turned on are sent, so turning one off takes its rows out of the list.
    const methods = PAY_METHODS.filter((method) => storePayEnabled[method])
    // Nothing stored and nothing turned on stays undefined, so that no empty list appears as a
    // change.
    if (!stored && methods.length === 0) return undefined
    if (stores.value) {
      return toStorePayConfigs(
        Object.fromEntries(methods.map((method) => [method, rowsOf(method)])),
      )
    }
    // Without the stores no rows can be built, so the stored ones are reused. With cod and wxpay
    // on and only cod rows stored, those go back, and wxpay gets a single row for store 0 with no
    // warehouse or account.
    const types = methods.map((method) => PAY_TYPES[method])
    const missing = types.filter((type) => !stored?.some(({ payType }) => payType === type))
    return [
      ...(stored ?? []).filter(({ payType }) => !!payType && types.includes(payType)),
      ...missing.map((payType) => ({ storeId: 0, payType, storehouseId: null, accountId: null })),
    ]
  }

  return {
    stores,
    storePayEnabled,
    tables,
    reset,
    onStorePayEnabledChange,
    showStorePayModal,
    buildLstStorePayConfig,
  }
}

export function usePayments() {
  const config = ref<Sent<ShopPayConfig>>({})
  // The base for the merge in toStore, in two forms: the settings as they came, and the rows by
  // store as this screen builds them from those settings.
  let opened: { config: Sent<ShopPayConfig>; byStore?: object } = { config: {} }
  const names = reactive<Partial<Record<PayMethod, Names>>>({})
  const places = usePayPlaces()
  const picture = useQrPicture()
  const byStore = useStorePays(() => config.value, places)
  // The names are left out because they follow from the config, and the picture because it needs
  // no save.
  const { markSaved } = useUnsavedGuard(() => [
    config.value,
    byStore.storePayEnabled,
    byStore.tables,
  ])

  // Fields not set become null, while 0 stays, since it is the id of the merged warehouse.
  const placeOf = (method: PayMethod) => ({
    storehouseId: config.value[`${method}DefaultStorehouseId`] ?? null,
    accountId: config.value[`${method}DefaultAccountId`] ?? null,
  })

  /** An account that does not serve the warehouse's store is dropped. */
  async function showPlace(method: PayMethod) {
    const { storehouseId, accountId } = placeOf(method)
    const storeId = places.storeIdOf(storehouseId)
    const isStoreKnown = accountId !== null && storeId !== undefined
    const serving = isStoreKnown ? await places.accountsOf(storeId) : []
    const isServing = serving.some(({ id }) => id === accountId)
    // An account is dropped only on evidence. With account 7 chosen, a store that offers 3 and 5
    // clears it; an empty list or an unknown warehouse leaves it alone.
    if (serving.length > 0 && !isServing) {
      config.value[`${method}DefaultAccountId`] = null
    }
    // Reads the place anew, as the account may just have been cleared.
    names[method] = await places.nameOf(placeOf(method), storeId ?? 0)
  }

  const load = useLoad(async () => {
    // The second result is skipped because loadStorehouses keeps its list inside places.
    const [sent, , stores] = await Promise.all([
      getPayConfig(),
      places.loadStorehouses(),
      places.loadStores(),
    ])
    // The config and the stores must be set before the reset and the building of rows below, which
    // read them.
    config.value = sent.config
    picture.imgList.value = sent.imgList
    byStore.stores.value = stores
    byStore.reset()
    // A copy, because edits to config.value write through to sent.config and would otherwise
    // change the base too.
    opened = { config: { ...sent.config }, byStore: byStore.buildLstStorePayConfig() }
    // This may clear an account that does not fit. markSaved comes after it, so that such a change
    // does not count as an unsaved edit of the user.
    await Promise.all(PAY_METHODS.map(showPlace))
    markSaved()
    return true
  })

  async function openStorehouseModal(method: PayMethod) {
    const chosen = await places.pickStorehouse(0, placeOf(method).storehouseId)
    if (!chosen) return
    config.value[`${method}DefaultStorehouseId`] = chosen.id
    // The new warehouse may belong to another store, so the account has to be checked again.
    await showPlace(method)
  }

  async function openAccountModal(method: PayMethod) {
    const { storehouseId, accountId } = placeOf(method)
    // Compared with null because the merged warehouse, with id 0, is a valid choice.
    if (storehouseId === null) return toastShow('请先选择默认仓库')
    const chosen = await places.pickAccount(places.storeIdOf(storehouseId) ?? 0, accountId, true)
    if (!chosen) return
    config.value[`${method}DefaultAccountId`] = chosen.id
    await showPlace(method)
  }

  /** A colleague may have changed the settings since they were opened. */
  async function toStore() {
    const { config: stored } = await whileHere(getPayConfig())
    const rows = byStore.buildLstStorePayConfig()
    // The rows are stored in more than one form.
    const isKept = isEqual(rows, opened.byStore)
    // Rows that the user left alone go back in the form in which they came. Otherwise the mere
    // rebuilding would look like an edit in the merge and could override a colleague's change.
    const lstStorePayConfig = isKept ? opened.config.lstStorePayConfig : rows
    return keepBoth(stored, opened.config, { ...config.value, lstStorePayConfig }, PLACES)
  }

  const { saving, run } = useSave()
  const saveBrdPayConfig = () =>
    run(async () => {
      const record = config.value
      // Number() is needed for switches sent as text: '0' would be truthy, Number('0') is not. A
      // missing switch gives NaN and counts as off.
      if (!PAY_WAYS.some(({ key }) => Number(record[key])))
        return toastShow('请至少选择一种支付方式!')
      if (Number(record.wechatQrcodeTransferSwitch) && picture.imgList.value.length === 0) {
        return toastShow('微信转账二维码不能为空，请上传微信转账二维码图片！')
      }
      // Stands outside the try: if this read fails, nothing has been sent, and the edits need not
      // give way to a reload.
      const whole = await toStore()
      try {
        const reply = await withSpinner(savePayConfig(whole))
        // A refusal returns without reloading, so the edits stay on the screen for another try.
        if (reply.statusCode !== StatusCode.success) {
          return await showAlert(reply.content || '保存失败')
        }
        markSaved()
        toastShow(reply.content || '保存成功')
      } catch (error) {
        if (!isRequestFailure(error)) throw error
        // It may have been stored or not: show what is.
        await withSpinner(load.reload())
        throw error
      }
      // Shows the merged result, a colleague's changes included, and renews the snapshot for the
      // next save.
      await withSpinner(load.reload())
    })

  return {
    load,
    config,
    names,
    saving,
    saveBrdPayConfig,
    openStorehouseModal,
    openAccountModal,
    ...picture,
    byStore,
  }
}

export type Payments = ReturnType<typeof usePayments>
