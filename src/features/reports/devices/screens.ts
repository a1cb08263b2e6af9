import type { Screens } from '@/foundation/platform'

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
