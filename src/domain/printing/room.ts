/*
 * Registers the printing screens, the push listener for remote prints, the work after sign-in and
 * the menu entry with the app. Screens and handlers are reached through dynamic imports, so their
 * code is fetched when first needed rather than with this table. Rights and the need for
 * parameters stand beside each screen, where they can be read before its code is loaded.
 */
import printer from '@phosphor-icons/core/duotone/printer-duotone.svg?raw'
import { baseSet } from '@/foundation/core/constants/menuType'
import type { Room } from '@/foundation/platform'

/**
 * Two screen names share this entry, so a change here affects both adding a custom label template
 * and showing its details.
 */
const printAppPage = {
  load: () => import('./labels/customLabel/PrintSubPageLayout.vue'),
  right: 'printTemplateEdit',
  needsParams: true,
} as const

/**
 * `satisfies` at the end checks the table against `Room` but keeps its precise type, so
 * `afterLogin` is known to be present and the inbox test can call it directly.
 */
export default {
  screens: {
    'eventmenu.bluetoothPrintList': {
      load: () => import('./printerList/BluetoothPrintList.vue'),
      needsParams: true,
    },
    'eventmenu.printSetting': {
      load: () => import('./printSetting/PrintSetting.vue'),
      right: 'printTemplate',
    },
    'eventmenu.printSettingDetail': {
      load: () => import('./printSetting/PrintSettingDetail.vue'),
      right: 'printTemplate',
      needsParams: true,
    },
    'eventmenu.printSettingDetailForExpress': {
      load: () => import('./expressSetting/PrintSettingDetailForExpress.vue'),
      right: 'printTemplate',
      needsParams: true,
    },
    'eventmenu.qrCodeSetting': {
      // `useQrCodeSetting` reads `typeId` from the parameters to know whose codes to load, so the
      // screen cannot open without them.
      load: () => import('./qrCodeSetting/QrCodeSetting.vue'),
      right: 'printTemplate',
      needsParams: true,
    },
    'eventmenu.printBarCode': {
      load: () => import('./labels/barCode/PrintBarCode.vue'),
      right: 'goodsManPrint',
    },
    'eventmenu.printCustomLabel': {
      load: () => import('./labels/customLabel/PrintCustomLabel.vue'),
      right: 'printTemplate',
    },
    'eventmenu.sub_print_addCustomTemplate': printAppPage,
    'eventmenu.sub_print_customLabelDetail': printAppPage,
    'eventmenu.printSettingDetailForPackeLabel': {
      load: () => import('./labels/packageLabel/PrintSettingDetailForPackeLabel.vue'),
      right: 'printTemplate',
    },
    'eventmenu.printForPackeLabelList': {
      load: () => import('./labels/packageLabel/PrintForPackeLabelList.vue'),
      right: 'printTemplate',
    },
    'eventmenu.printForPackeLabelEdit': {
      load: () => import('./labels/packageLabel/PrintForPackeLabelEdit.vue'),
      // The right depends on the parameters: with type 'preview' the view right is enough, while
      // any other type needs the right to edit.
      right: ({ type }) => (type === 'preview' ? 'printTemplate' : 'printTemplateEdit'),
    },
    'eventmenu.printTask': { load: () => import('./tasks/PrintTask.vue') },
    'eventmenu.remotePrint': { load: () => import('./remote/RemotePrint.vue') },
  },
  pushListeners: [
    {
      event: 'orderPrintQueue',
      // The listener belongs to the room, not to the station's screen, so requests are stored
      // while that screen is closed. `receive` itself drops them when reception is off.
      hear: async (push) => (await import('./remote/inbox')).receive(push),
    },
  ],
  afterLogin: [async () => (await import('./settings/afterLogin')).loadPrintSettings()],
  // prettier-ignore
  functions: [
    { key: 'PRINTSETTING', hashValue: '70', name: '打印设置', hint: '小票、二维码', drawing: printer, state: 'eventmenu.printSetting', heading: baseSet, place: 840 },
  ],
} satisfies Room
