import type { Release } from './common'

export interface AppPlugin {
  /** Settles once the phone's plugins can be called; at once in a browser. */
  ready(): Promise<void>
  onPause(hear: () => unknown): Release
  onResume(hear: () => unknown): Release
  /** The hardware key. A browser's back button arrives through the address bar. */
  onBackButton(hear: () => unknown): Release
  /** A link with the app's own scheme opened the app. */
  onOpenUrl(hear: (url: string) => unknown): Release
  exitApp(): Promise<void>
}

/** For credentials. A browser keeps them only until its tab is closed. */
export interface SecureStoragePlugin {
  get(key: string): Promise<string | undefined>
  set(key: string, value: string): Promise<void>
  remove(key: string): Promise<void>
}

/** Opens what it is given: the caller has made sure that the link may be opened. */
export interface BrowserPlugin {
  openInApp(url: string, options?: string, headers?: Record<string, string>): Promise<void>
  /** Where the in-app browser is a window of the app, it tells when the user closes it. */
  onInAppClose?(hear: () => unknown): Release
  /** The system's browser, or the app that the link's scheme belongs to. */
  openExternal(url: string): Promise<void>
}

export interface ClipboardPlugin {
  copy(text: string): Promise<void>
  paste(): Promise<string>
}

export interface DeviceInfoPlugin {
  /** Reads the phone's identifiers, so it waits for the user's consent. */
  init(): Promise<void>
  getUuid(): Promise<string>
  /** A phone that keeps it to itself answers "unknown". */
  getSerial(): Promise<string>
}

export interface PermissionsPlugin {
  /** Never asks the user. */
  has(permission: string): Promise<boolean>
  /** "blocked" is a refusal that only the phone's settings can take back. */
  request(permissions: readonly string[]): Promise<'granted' | 'denied' | 'blocked'>
  openSettings(): Promise<void>
}

export interface StatusBarPlugin {
  backgroundColorByHexString(color: string): Promise<void>
}

export interface PreferencesPlugin {
  getString(store: string, key: string): Promise<string | undefined>
}

/** A link on iOS. Elsewhere a package name, alone or with the link that its app is to open. */
type LaunchTarget = string | { packageName: string; link: string }

export interface AppLauncherPlugin {
  /** Whether an app for it is installed. */
  canLaunch(target: LaunchTarget): Promise<boolean>
  start(target: LaunchTarget): Promise<void>
}

export interface DialogsPlugin {
  /** Answers the tapped button's number, counting from 1, or 0 when it was dismissed. */
  confirm(message: string, title: string, buttons: readonly string[]): Promise<number>
  prompt(
    message: string,
    title: string,
    buttons: readonly string[],
    defaultText: string,
  ): Promise<{ buttonIndex: number; input1: string }>
}

export interface AlertPlugin {
  beep(): Promise<void>
  vibrate(milliseconds: number): Promise<void>
}

export interface ToastPlugin {
  show(message: string, duration: string, position: string): Promise<void>
  hide(): Promise<void>
}

export interface SpinnerPlugin {
  /** A fixed spinner cannot be dismissed by the user. */
  show(fixed: boolean): Promise<void>
  hide(): Promise<void>
}

export interface KeyboardPlugin {
  show(): Promise<void>
  hide(): Promise<void>
  onShow(hear: () => unknown): Release
  onHide(hear: () => unknown): Release
}

export interface DatePickerOptions {
  date?: Date
  mode?: 'date' | 'time'
  minDate?: Date | number
  maxDate?: Date | number
}

export interface DatePickerPlugin {
  /** Answers nothing when no date within the limits was chosen. */
  show(options?: DatePickerOptions): Promise<Date | undefined>
}
