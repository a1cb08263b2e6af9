/*
 * Gives the app the phone's storage, browser, clipboard, dialogs, keyboard and similar system
 * services. Most methods are forwarded unchanged; the few written out by hand turn null answers,
 * headers and dates into what each side expects. Dates cross the bridge as numbers of milliseconds
 * and are rebuilt on return.
 */
import type { Plugins } from '../types'
import { optional, type WithService } from './bridge'

/**
 * A missing date stays undefined, and so does the number 0, because the test is for truth. `new
 * Date(0)` is an object and does give 0.
 */
const stampOf = (date?: Date | number) => (date ? Number(date) : undefined)

export const systemPlugins = (withService: WithService): Partial<Plugins> => ({
  secureStorage: withService('SecureStorage', ({ call, action }) => ({
    get: (key) => optional(call<string | null>('get', key)),
    set: action('set'),
    remove: action('remove'),
  })),
  browser: withService('Browser', ({ call, action, on }) => ({
    // Headers cross as one JSON text: { a: '1' } is sent as '{"a":"1"}'. Options and headers that
    // are left out still fill their places, so the argument positions do not shift.
    openInApp: (url, options = '', headers) =>
      call('openInApp', url, options, headers ? JSON.stringify(headers) : ''),
    onInAppClose: (hear) => on('exit', hear),
    openExternal: action('openExternal'),
  })),
  clipboard: withService('Clipboard', ({ call, action }) => ({
    copy: action('copy'),
    // Callers get a string even when the native side answers null, and need no test of their own.
    paste: async () => (await call<string | null>('paste')) ?? '',
  })),
  deviceInfo: withService('Device', ({ action }) => ({
    init: action('init'),
    getUuid: action('getUuid'),
    getSerial: action('getSerial'),
  })),
  permissions: withService('Permissions', ({ action }) => ({
    has: action('has'),
    request: action('request'),
    openSettings: action('openSettings'),
  })),
  statusBar: withService('StatusBar', ({ action }) => ({
    backgroundColorByHexString: action('backgroundColorByHexString'),
  })),
  preferences: withService('Preferences', ({ call }) => ({
    getString: (store, key) => optional(call<string | null>('getString', store, key)),
  })),
  appLauncher: withService('AppLauncher', ({ action }) => ({
    canLaunch: action('canLaunch'),
    start: action('start'),
  })),
  dialogs: withService('Dialogs', ({ action }) => ({
    confirm: action('confirm'),
    prompt: action('prompt'),
  })),
  toast: withService('Toast', ({ action }) => ({ show: action('show'), hide: action('hide') })),
  spinner: withService('Spinner', ({ action }) => ({ show: action('show'), hide: action('hide') })),
  keyboard: withService('Keyboard', ({ action, on }) => ({
    show: action('show'),
    hide: action('hide'),
    onShow: (hear) => on('show', hear),
    onHide: (hear) => on('hide', hear),
  })),
  datePicker: withService('DatePicker', ({ call }) => ({
    // The outer default allows a bare `show()`, which opens in 'date' mode at the present time.
    // Defaults are worked out at each call, so that time is never stale.
    async show({ date = new Date(), mode = 'date', minDate, maxDate } = {}) {
      const stamp = await call<number | null>('show', {
        date: stampOf(date),
        mode,
        minDate: stampOf(minDate),
        maxDate: stampOf(maxDate),
        doneButtonLabel: '确定',
        cancelButtonLabel: '取消',
      })
      // Null becomes undefined, and so does a stamp of 0. Callers must expect undefined and not
      // only a Date.
      return stamp ? new Date(stamp) : undefined
    },
  })),
})
