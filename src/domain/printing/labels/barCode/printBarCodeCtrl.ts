/*
 * Lets the user choose goods, set how many labels each one gets and send them to the printer. The
 * rows come from useLabelSearch, the template in use from the stored settings, and the choice
 * combines the two: a new search empties it, and a change of the print rule rebuilds it. Selected
 * rows and copies are kept apart inside the choice, and goodsInfos joins them by row id for the
 * total and for printing.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { OrderType } from '@/foundation/core/constants/orderType'
import { sumBy } from '@/foundation/core/numbers/exact'
import {
  defineWindow,
  go,
  showConfirm,
  showPrompt,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { goBluetoothPrintList } from '../../BluetoothPrintService'
import { getBarcodeDefaultTemplate, getLabelMode, getLabelPrintSetting } from '../api'
import {
  isChosen,
  noChoice,
  rebuilt,
  usualCopies,
  withCopies,
  without,
  withRows,
} from '../rules/labelChoice'
import { isEan13, toPrintObj, USUAL_COLUMNS } from '../rules/labelSettings'
import { BASIC_LABEL, LABEL_MODE, type LabelGoods } from '../types'
import { useLabelSearch } from './useLabelSearch'

const openSettingWindow = defineWindow(() => import('./LabelSettingWindow.vue'))

/** The template in use. A custom one that has gone leaves the basic one. */
async function getSettingsInUse() {
  // The custom template is fetched only in custom mode. Either a basic mode or a missing template
  // makes this falsy and leads on to the basic settings.
  const custom = (await getLabelMode()) === LABEL_MODE.custom && (await getBarcodeDefaultTemplate())
  if (custom) return { name: custom.name, printObj: toPrintObj(custom.objectContent.printObj) }
  const basic = await getLabelPrintSetting(USUAL_COLUMNS)
  // The presence of basic is what tells openSettings and handOver that the basic template is in
  // use.
  return { name: '基础模板', printObj: basic.printObj, basic }
}

function confirmCodes(unfit: LabelGoods[]): Promise<boolean> {
  // Three examples at most keep the dialog short, while the advice gives the full count.
  const named = unfit.slice(0, 3).map(({ name, barCode }) => `${name}：${barCode}`)
  const advice = `${unfit.length}个商品的条码不是EAN13码，可能无法打印或识别。建议把条码类型改为CODE128。`
  return showConfirm([advice, ...named].join('\n'), { buttons: ['取消', '继续打印'] })
}

export function usePrintBarCode() {
  const screen = useScreen<'eventmenu.printBarCode'>()
  const search = useLabelSearch(screen.params)
  const { rows, starts } = search.list
  const settings = useLoad(getSettingsInUse)
  const printObj = computed(() => settings.data.value?.printObj ?? toPrintObj())

  const choice = shallowRef(noChoice())
  const isAllChosen = ref(false)
  // A choice belongs to the rows it was made from, so it does not outlive them.
  watch([search.searches, starts], () => {
    choice.value = noChoice()
    isAllChosen.value = false
  })

  screen.onReturn(settings.reload)
  watch(printObj, (rule) => (choice.value = rebuilt(choice.value, rule)))

  function chooseRows(added: readonly LabelGoods[]) {
    choice.value = withRows(choice.value, added, printObj.value)
    // Works because this is called only while everything is to be chosen: fewer selected than
    // listed means that withRows has left some out.
    const isShort = choice.value.selectedItems.length < rows.value.length
    if (isShort && printObj.value.printAsCurrentNum) toastShow('部分商品库存量不足')
  }

  function selectAll() {
    isAllChosen.value = !isAllChosen.value
    // Empties the selection only. The copies stay in the choice, and switching on then adds all
    // the loaded rows.
    choice.value = { ...choice.value, selectedItems: [] }
    if (isAllChosen.value) chooseRows(rows.value)
  }

  // While all are chosen, rows loaded later join in: with 20 rows before and 40 now, the last 20
  // are added. Running after the other watchers lets a new search clear isAllChosen first, so its
  // rows are not chosen by mistake.
  watch(rows, (now, before) => isAllChosen.value && chooseRows(now.slice(before.length)), {
    flush: 'post',
  })

  async function updatePrintTimes(row: LabelGoods) {
    const typed = await showPrompt('更改打印份数', {
      message: '请输入商品条码打印份数',
      buttons: ['取消', '确认'],
      defaultText: String(choice.value.copies.get(row.id) ?? 0),
      inputmode: 'numeric',
      // Lets through whole numbers from 1 on, so 0, 1.5 and an empty text are refused.
      check: (text) => (/^\d+$/.test(text) && Number(text) > 0 ? undefined : '请填写正整数'),
    })
    // Without a typed number, as after cancelling, the choice stays as it was.
    if (typed) choice.value = withCopies(choice.value, row, Number(typed))
  }

  async function selectGoods(row: LabelGoods) {
    if (!row.barCode) return
    // A number of copies set before wins over the usual one. When the result is 0, as it can be
    // for goods out of stock, the user is asked for a number instead of getting a row with no
    // labels.
    const count = choice.value.copies.get(row.id) ?? usualCopies(row, printObj.value)
    if (isChosen(choice.value, row)) choice.value = without(choice.value, row)
    else if (count > 0) choice.value = withCopies(choice.value, row, count)
    else await updatePrintTimes(row)
  }

  // Reads the settings directly while the loaded ones are not there, so that neither the settings
  // window nor printing depends on that load.
  const readSettings = async () => settings.data.value ?? (await getSettingsInUse())

  async function openSettings() {
    const { basic: setting } = await whileHere(readSettings())
    // Only the basic template has settings to edit in the window. With a custom one the user goes
    // straight to the template list, as when choosing it from the window.
    const outcome = setting ? await openSettingWindow({ setting }) : 'templates'
    if (outcome === 'templates') await go('eventmenu.printCustomLabel')
    if (outcome === 'saved') await settings.reload()
  }

  const goodsInfos = computed(() =>
    choice.value.selectedItems.map(({ id, goodsSn, barCode }) => ({
      goodsSn,
      barCode,
      quantity: choice.value.copies.get(id) ?? 0,
    })),
  )

  async function handOver() {
    const { selectedItems } = choice.value
    if (selectedItems.length === 0) return toastShow('请选择要打印的商品')
    const inUse = await readSettings()
    const unfit = selectedItems.filter(({ barCode }) => !isEan13(barCode))
    // Codes that are not EAN13 matter only when the template prints that type. With any other type
    // nobody is asked.
    const needsWord = inUse.printObj.barCodeType === 'EAN13' && unfit.length > 0
    if (needsWord && !(await confirmCodes(unfit))) return undefined
    const goodsLabels = {
      labelKind: inUse.basic ? BASIC_LABEL : OrderType.customLabel,
      goodsInfos: goodsInfos.value,
      orderInfo: await search.orderInfo(),
    }
    return goBluetoothPrintList({ orderType: OrderType.customLabel, sn: '', goodsLabels })
  }

  const { run } = useSave()

  return {
    search,
    choice,
    isAllChosen,
    selectAll,
    selectGoods,
    updatePrintTimes,
    openSettings,
    templateName: computed(() => settings.data.value?.name),
    labelCount: computed(() => sumBy(goodsInfos.value, ({ quantity }) => quantity).toFixed()),
    print: () => run(handOver),
  }
}
