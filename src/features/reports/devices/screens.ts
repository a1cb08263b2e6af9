import type { Screens } from '@/foundation/platform'
import type { Camera } from './cameras/types'
import type { PassengerCounter } from './passengers/api'

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.passengerVolume': object
    'eventmenu.pvList': object
    'eventmenu.pvRecord': { imei: string; shopName: string }
    'eventmenu.pvEdit': { item?: PassengerCounter }
    'eventmenu.monitorMain': object
    'eventmenu.monitorList': object
    /** `state` 1 changes the camera `item`. */
    'eventmenu.monitorEdit': { item?: Camera; state?: number }
    'eventmenu.monitorLive': { channelName: string; serialNo: string }
  }
}

declare module '@/foundation/platform/events' {
  interface StaleMarks {
    /** A counter or a camera was added, changed or removed. */
    devices: undefined
  }
}

const right = 'businessDetailReportView'

/** Who comes into the shop: counters at the door, and cameras. */
export const deviceScreens = {
  'eventmenu.passengerVolume': { load: () => import('./passengers/PassengerVolume.vue'), right },
  'eventmenu.pvList': { load: () => import('./passengers/CounterList.vue'), right },
  'eventmenu.pvRecord': {
    load: () => import('./passengers/CounterRecords.vue'),
    right,
    needsParams: true,
  },
  'eventmenu.pvEdit': { load: () => import('./passengers/CounterEdit.vue'), right },
  'eventmenu.monitorMain': { load: () => import('./cameras/MonitorMain.vue'), right },
  'eventmenu.monitorList': { load: () => import('./cameras/MonitorList.vue'), right },
  'eventmenu.monitorEdit': { load: () => import('./cameras/MonitorEdit.vue'), right },
  'eventmenu.monitorLive': {
    load: () => import('./cameras/MonitorLive.vue'),
    right,
    needsParams: true,
  },
} satisfies Screens
