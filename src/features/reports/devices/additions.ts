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
