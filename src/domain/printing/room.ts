import type { Room } from '@/foundation/platform'
import type { Channel } from './settings/deviceSettings'
import type { PrintJob } from './types'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.bluetoothPrintList': { job: PrintJob; checkedOrderPrintType?: Channel }
    'eventmenu.printSetting': Record<string, never>
    'eventmenu.printSettingDetail': { typeId: number }
    'eventmenu.printSettingDetailForExpress': { typeId: number }
    'eventmenu.qrCodeSetting': { typeId: number }
  }
}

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
      load: () => import('./qrCodeSetting/QrCodeSetting.vue'),
      right: 'printTemplate',
      needsParams: true,
    },
  },
  afterLogin: [async () => (await import('./settings/afterLogin')).loadPrintSettings()],
} satisfies Room
