import { shallowReactive } from 'vue'

export interface Device {
  /** The native bridge is present: the app runs in its own web view, not in a browser. */
  isPhone: boolean
  platform: 'android' | 'ios' | 'harmony' | 'browser'
  /** Model, platform and system version in one text, model first. */
  description: string
  /** The system's major version; 0 in a browser. */
  systemVersion: number
  /** A till, whose scanner types like a keyboard and which has no camera. */
  isCashRegister: boolean
}

/** What the app runs on. `plugins/` fills it in as the phone tells. */
export const device = shallowReactive<Device>({
  isPhone: false,
  platform: 'browser',
  description: '',
  systemVersion: 0,
  isCashRegister: false,
})

/** The app runs inside WeChat Work. */
export const platformIsWwx = () => /wxwork/i.test(navigator.userAgent)
