/*
 * Lists the Bluetooth printers around the phone and lets the user pair them and give them remarks.
 * The plugin's reports, the stored pairings, the printer rules and the user's notes arrive
 * independently in one shared object, from which the displayed lists are computed. Opening the tab
 * starts all the loads at once, and disposing of its scope ends the discovery.
 */
import { computed, onScopeDispose, ref, shallowReactive } from 'vue'
import { checkPermission } from '@/foundation/services'
import { StatusCode } from '@/foundation/core/http'
import { includeEmoji } from '@/foundation/core/text/texts'
import { showAlert, showPrompt, toastShow, withSpinner } from '@/foundation/platform'
import { type BluetoothPrinter, pluginMessage, pluginProxy, quietly } from '@/foundation/plugins'
import { getUserBluetoothInfoList, saveUserBluetoothInfo } from '../api'
import { pairBle, pairedBleIds } from '../settings/deviceSettings'
import { getBlePrinterList } from '../settings/printConfigs'
import type { UserBluetoothInfo } from '../types'
import { deviceListsOf, type ListedPrinter, type Reports, withReported } from './deviceLists'

const LONGEST_REMARK = 10

/**
 * Gives the text of the problem, or undefined when the remark may be saved.
 */
function remarkProblem(remark: string): string | undefined {
  if (includeEmoji(remark)) return '蓝牙备注不能包含特殊字符'
  return remark ? undefined : '修改蓝牙备注失败,新备注不能为空！'
}

function askForRemark({ name, note }: ListedPrinter) {
  const lines = [
    `原打印机名称:${name}`,
    note?.remark && `原打印机备注:${note.remark}`,
    '打印机新备注:',
  ]
  return showPrompt('修改蓝牙备注', {
    message: lines.filter(Boolean).join('\n'),
    placeholder: '请输入蓝牙备注',
    maxlength: LONGEST_REMARK,
    buttons: ['取消', '确认'],
    check: remarkProblem,
  })
}

export function useBluetoothTab() {
  // Only the top-level properties are tracked, so a report has to be replaced whole; pushing into
  // one of its arrays would not update the lists.
  const reports = shallowReactive<Reports>({
    bonded: [],
    unbonded: [],
    ble: [],
    pairedBleIds: pairedBleIds(),
    rules: [],
    notes: [],
  })
  const isSearching = ref(true)
  let stopDiscovery: (() => void) | undefined
  // The permission question can outlast the tab. Without this flag, discovery could start after
  // the cleanup had run, and nothing would stop it.
  let isOpen = true
  onScopeDispose(() => {
    isOpen = false
    stopDiscovery?.()
  })

  async function listPaired(plugin: BluetoothPrinter) {
    try {
      reports.bonded = await plugin.list()
    } catch (error) {
      toastShow(pluginMessage(error) || '获取蓝牙设备失败')
    }
  }

  async function refresh() {
    const plugin = pluginProxy.bluetoothPrinter
    isSearching.value = true
    if (plugin && (await checkPermission('BLUETOOTH_PRINTER_LIST')) && isOpen) {
      // A refresh ends the previous discovery first, so that its listeners do not go on reporting
      // beside the new ones.
      stopDiscovery?.()
      stopDiscovery = plugin.onDiscovery({
        bondDeviceslist: () => listPaired(plugin),
        unbondDeviceslist: (devices) => (reports.unbonded = devices),
        // Merged with the earlier reports, whereas the unbonded list is replaced each time.
        bleDeviceslist: (devices) => (reports.ble = withReported(reports.ble, devices)),
      })
      await listPaired(plugin)
    }
    isSearching.value = false
  }

  async function loadNotes() {
    const notes = await getUserBluetoothInfoList().catch(() => [])
    // A failed request looks like an empty list here, and neither wipes the notes already shown.
    if (notes.length > 0) reports.notes = notes
  }

  /** Gives the reply, or nothing when the request has failed. */
  async function saveNote(note: UserBluetoothInfo) {
    const reply = await saveUserBluetoothInfo(note).catch(() => undefined)
    if (reply) await loadNotes()
    else void showAlert('修改蓝牙备注出现错误,请重试！')
    return reply
  }

  // BLE printers are paired by remembering their id on this device, so the list has to be read
  // again; the others are paired by connecting to them.
  async function pair({ id, name, blueType }: ListedPrinter) {
    if (blueType === 'ble') {
      pairBle(id)
      reports.pairedBleIds = pairedBleIds()
    } else {
      // The phone asks for the pairing code itself, and reports when it is done.
      void quietly(pluginProxy.bluetoothPrinter?.connect(id))
    }
    // Notes are stored under the printer's name, not its id, so a nameless one gets none.
    if (name) await saveNote({ bluetoothId: name, lastPairTime: Date.now() })
  }

  async function updateBluetoothName(printer: ListedPrinter) {
    if (!printer.name) return toastShow('该蓝牙无名称,无法修改备注')
    const remark = await askForRemark(printer)
    // A cancelled prompt and a failed request both end here without a further message; saveNote
    // has already reported the failure.
    const reply = remark && (await withSpinner(saveNote({ bluetoothId: printer.name, remark })))
    if (!reply) return
    const isSaved = reply.statusCode === StatusCode.success
    await showAlert(isSaved ? '蓝牙备注修改成功！' : `蓝牙备注修改失败！${reply.content ?? ''}`)
  }

  void refresh()
  void loadNotes()
  void getBlePrinterList().then((rules) => (reports.rules = rules))

  const lists = computed(() => deviceListsOf(reports))
  return { lists, isSearching, refresh, pair, updateBluetoothName }
}
