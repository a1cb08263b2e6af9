/*
 * Registers the printing screens, each loaded on demand, and declares what each must be opened
 * with. Those with a required field, a job or a typeId, are also marked needsParams.
 */
import type { Screens } from '@/platform'
import type { Channel } from './settings/deviceSettings'
import type { PrintJob } from './types'

declare module '@/platform/screens' {
  interface ScreenParams {
    'eventmenu.bluetoothPrintList': { job: PrintJob; checkedOrderPrintType?: Channel }
    'eventmenu.printSetting': Record<string, never>
    'eventmenu.printSettingDetail': { typeId: number }
    'eventmenu.qrCodeSetting': { typeId: number }
  }
}

export const printScreens = {
  'eventmenu.bluetoothPrintList': {
    // This entry names no right, while the three settings screens name 'printTemplate'.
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
  'eventmenu.qrCodeSetting': {
    load: () => import('./qrCodeSetting/QrCodeSetting.vue'),
    right: 'printTemplate',
    needsParams: true,
  },
} satisfies Screens
