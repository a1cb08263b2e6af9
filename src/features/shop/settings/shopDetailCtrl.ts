/*
 * Holds the state and the actions of the shop's settings page. load reads the shop's record
 * together with its base settings, and take keeps it twice: as the reactive record that is edited,
 * and as a copy of how it was opened. Edits stay in memory until saveInfo reads the stored record
 * again, merges the three and sends the whole. The access switches and the return address are
 * loaded beside it and have state of their own, so a failure there does not stop the page.
 */
import { computed, reactive, shallowRef } from 'vue'
import { getAllStorehouses, getCompanyStores } from '@/domain/company/api'
import { getUserAccResource } from '@/foundation/core/appContext'
import { arrayDiff } from '@/foundation/core/collections/collections'
import { deepCopy } from '@/foundation/core/collections/records'
import { unlessFailed } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import {
  checkRight,
  defineWindow,
  keepBothWithin,
  showAlert,
  showPrompt,
  toastShow,
  useLoad,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { savePoster } from '@/foundation/services/pictures/savePainted'
import { bareQrCode } from '@/foundation/services/posters/shopPosters'
import { chooseMany, useUnsavedGuard } from '@/foundation/widgets'
import { paintPoster } from '@/foundation/widgets/poster/paintPoster'
import { shareShopLink } from '../shareShopLink'
import { editReturnAddress, getReturnAddress } from '../pickers/returnAddress'
import { toggleDeliveryType } from '../rules/deliveryTypes'
import { parseLabels, withLabel, type LabelSign } from '../rules/labels'
import { storeRows, toShopStores } from '../rules/storeBinding'
import type { ReturnAddress, WechatShop } from '../settingsTypes'
import type { WechatShopBaseConfig } from '../types'
import { getWechatShopInfo, saveWechatShopInfo } from '../shopRecordApi'
import { getWechatShopBaseConfig } from '../api'
import { useAccess } from './accessCtrl'

const openStoreBinding = defineWindow(() => import('./StoreBindingWindow.vue'))
const openLabel = defineWindow(() => import('./LabelWindow.vue'))

/**
 * `usual` replaces an emptied figure; 100 per cent and an addition of 0 leave the stock as it is.
 * With 80 and 5, a stock of 50 would be shown as 50 * 0.8 + 5 = 45.
 */
const FIGURES = {
  storeNumberScale: { title: '库存百分比', message: '请输入库存百分比（%）', usual: 100 },
  storeNumberAddition: { title: '库存调整数量', message: '请输入库存调整数量', usual: 0 },
}

function useTakeDelivery() {
  /** Absent until it is known whether the company has saved one. */
  const takeDeliveryInfo = shallowRef<{ saved?: ReturnAddress }>()
  // Resolves to the very object that it stores, so getChangeAddress can take `saved` straight from
  // the call.
  const load = async () => (takeDeliveryInfo.value = { saved: await getReturnAddress() })

  async function getChangeAddress() {
    if (!checkRight('shopOrderEdit', { toast: '您暂无权限进行编辑' })) return
    // Loads here if the address has not come yet or its first loading failed, so that the editor
    // does not mistake an unknown address for a missing one.
    const { saved } = takeDeliveryInfo.value ?? (await whileHere(load()))
    if (await editReturnAddress({ known: saved })) await load()
  }
  return { takeDeliveryInfo, loadAddress: load, getChangeAddress }
}

type ShopRecord = Sent<WechatShop>

/**
 * Both members tell of the same choice, for example deliveryType 1 beside showDeliveryType "1;",
 * so saveInfo hands them to the merge as one group.
 */
const DELIVERY = ['deliveryType', 'showDeliveryType'] as const

export function useShopDetail() {
  /** Others see the shop's name and code, who may visit it, and its address for returns. */
  const maySeeSettings = getUserAccResource('shopConfigView')
  const access = useAccess()
  const { takeDeliveryInfo, loadAddress, getChangeAddress } = useTakeDelivery()
  const shop = reactive<{ record?: ShopRecord }>({})
  let opened: ShopRecord = {}
  const config = computed(() => shop.record?.wechatShopBaseConfigVO ?? {})
  // `config` is only a view of the record, so changes have to go through here to reach what
  // saveInfo sends. Before the record has come, a change is dropped.
  function setConfig(change: Partial<WechatShopBaseConfig>) {
    if (shop.record) shop.record.wechatShopBaseConfigVO = { ...config.value, ...change }
  }
  const { markSaved } = useUnsavedGuard(() => shop.record)

  // `opened` is the state that the merge in saveInfo compares with, so it has to be a deep copy:
  // otherwise edits to the record would show in it as well. markSaved comes last because the guard
  // looks at shop.record.
  function take(record: ShopRecord) {
    opened = deepCopy(record)
    shop.record = record
    markSaved()
  }

  // Without the right to see them, the settings are not asked for and stay undefined. With the
  // default getSettings, a failed request rejects the whole reading, so saveInfo stops before it
  // merges or sends anything.
  async function read(getSettings = getWechatShopBaseConfig): Promise<ShopRecord> {
    const [record, wechatShopBaseConfigVO] = await Promise.all([
      getWechatShopInfo(),
      maySeeSettings ? getSettings() : undefined,
    ])
    return { ...record, wechatShopBaseConfigVO }
  }

  const load = useLoad(async () => {
    // Each shows where it belongs once it has come.
    void unlessFailed(access.getCompanyConfigJson())
    void unlessFailed(loadAddress())
    // Unlike in saveInfo, settings that fail to load become {} here, so the page still opens with
    // the shop's own record. If the record itself fails, the loading fails.
    take(await read(async () => (await unlessFailed(getWechatShopBaseConfig())) ?? {}))
    return true
  })
  if (!getUserAccResource('shopInfoEdit')) {
    void showAlert('您只有查看权限，此页面的任何修改将无法保存')
  }

  const { saving, run } = useSave()
  const saveInfo = () =>
    run(async (ticket) => {
      const { record } = shop
      if (!record) return
      // A colleague may have changed the shop's record since it was opened.
      const stored = await whileHere(read())
      const parts = ['wechatShopBaseConfigVO'] as const
      // `stored` is what the server has now, `opened` is where the edits began and `record` is
      // where they ended. Their order matters, since all three have the same type and a swap would
      // compile.
      const whole = await keepBothWithin(parts, stored, opened, record, [DELIVERY])
      await withSpinner(saveWechatShopInfo(whole, ticket))
      // The save has gone through by now, so a failed reading must not look like a failed save:
      // what was sent is taken instead. Either way `opened` moves on, and the next save compares
      // with the new state.
      take((await withSpinner(unlessFailed(read()))) ?? whole)
      await showAlert('保存成功')
    })

  /** An emptied one goes back to the usual. */
  async function askForFigure(key: keyof typeof FIGURES) {
    const { title, message, usual } = FIGURES[key]
    const defaultText = String(config.value[key] ?? '')
    const typed = await showPrompt(title, {
      message,
      inputmode: 'decimal',
      maxlength: 8,
      defaultText,
      // Number('') is 0, so an empty text passes and can stand for the usual figure. Text that is
      // not a number gives NaN, which fails the comparison and is refused.
      check: (text) => (Number(text) >= 0 ? undefined : '请输入不小于0的数字'),
    })
    // No answer, or the text that was already there, leaves the record untouched.
    if (typed === undefined || typed === defaultText) return
    setConfig({ [key]: typed === '' ? usual : Number(typed) })
  }

  async function showStoreModal() {
    const { record } = shop
    if (!record) return
    const selected = record.storehouseIds ?? []
    const chosen = await chooseMany({
      title: '仓库范围',
      items: getAllStorehouses,
      key: ({ id }) => id,
      text: ({ name }) => name,
      note: ({ status }) => (status === 1 ? undefined : '已停用'),
      selected,
    })
    // Without an answer `ids` is the same array as `selected`, so nothing counts as changed below.
    const ids = chosen?.map(({ id }) => id) ?? selected
    // The lengths are compared too, so a removal counts even where the remaining ids were all
    // selected before.
    const isChanged = ids.length !== selected.length || arrayDiff(ids, selected).length > 0
    if (isChanged) record.storehouseIds = ids
  }

  async function showStoreBindModal() {
    const [stores, storehouses] = await whileHere(
      Promise.all([getCompanyStores(), getAllStorehouses()]),
    )
    // Saved entries may cover just some of the stores. storeRows makes a row for each company
    // store, and toShopStores later drops those that are neither enabled nor have warehouses,
    // except the public one.
    const rows = storeRows(stores, config.value.lstShopBindStorehouse ?? [])
    const answer = await openStoreBinding({ rows, storehouses })
    if (answer) setConfig({ lstShopBindStorehouse: toShopStores(answer) })
  }

  const labels = computed(() => parseLabels(config.value.commodityLabelMap))
  async function editLabel(sign: LabelSign) {
    const label = await openLabel({ sign, label: labels.value[sign] })
    if (!label) return
    setConfig({ commodityLabelMap: withLabel(labels.value, sign, label) })
    // A label is saved at once, unlike the other changes to the settings, and whatever else was
    // edited on the page goes out with it.
    await saveInfo()
  }

  async function saveBrdShopQrcode() {
    const { shortShareLink } = shop.record ?? {}
    if (!shortShareLink) return toastShow('店铺链接还没有生成')
    const [picture] = await paintPoster(bareQrCode(shortShareLink), 1)
    await savePoster(picture, '二维码图片已成功保存到相册中！')
  }

  function share() {
    // These come from the record being edited, so changes that are not saved yet are shared too.
    const { shortShareLink, shareTitle: title, description, shareImg } = shop.record ?? {}
    return shareShopLink({ url: shortShareLink ?? '', title, description, thumb: shareImg })
  }

  return {
    load,
    shop,
    config,
    setConfig,
    access,
    saving,
    saveInfo,
    askForFigure,
    maySeeSettings,
    showStoreModal,
    showStoreBindModal,
    labels,
    editLabel,
    takeDeliveryInfo,
    getChangeAddress,
    saveBrdShopQrcode,
    share,
    // The result of the toggle is written into the existing record, which keeps its other members.
    // Before the record has come, nothing happens.
    checkedSettingDeliveryTypes: (type: number) =>
      shop.record && Object.assign(shop.record, toggleDeliveryType(shop.record, type)),
  }
}
