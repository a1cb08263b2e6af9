import type * as Media from './media'
import type { PosPaymentPlugin } from './pos'
import type { BluetoothPrinter, SheetPrinter } from './printer'
import type * as Scanners from './scanners'
import type * as Services from './services'
import type * as System from './system'

export type * from './common'
export type * from './media'
export type * from './pos'
export type * from './printer'
export type * from './scanners'
export type * from './services'
export type * from './system'

/** What the web platform can do by itself, and is therefore always there. */
export interface BasicPlugins {
  app: System.AppPlugin
  secureStorage: System.SecureStoragePlugin
  browser: System.BrowserPlugin
  clipboard: System.ClipboardPlugin
  files: Media.FilesPlugin
}

/** What a phone may lack, depending on its make and on the age of its shell. */
export interface DevicePlugins {
  deviceInfo: System.DeviceInfoPlugin
  permissions: System.PermissionsPlugin
  statusBar: System.StatusBarPlugin
  preferences: System.PreferencesPlugin
  appLauncher: System.AppLauncherPlugin
  dialogs: System.DialogsPlugin
  alerts: System.AlertPlugin
  toast: System.ToastPlugin
  spinner: System.SpinnerPlugin
  keyboard: System.KeyboardPlugin
  datePicker: System.DatePickerPlugin

  analytics: Services.AnalyticsPlugin
  push: Services.PushPlugin
  appUpdate: Services.AppUpdatePlugin
  hotUpdate: Services.HotUpdatePlugin
  oneClickLogin: Services.OneClickLoginPlugin
  socialSharing: Services.SocialSharingPlugin
  wechat: Services.WechatPlugin
  qq: Services.QqPlugin
  workWechat: Services.WorkWechatPlugin
  chat: Services.ChatPlugin
  formerChat: Services.FormerChatPlugin

  imagePicker: Media.ImagePickerPlugin
  camera: Media.CameraPlugin
  album: Media.AlbumPlugin
  downloads: Media.DownloadsPlugin
  contacts: Media.ContactsPlugin
  tavrelVideo: Media.VideoPlugin
  audio: Media.AudioPlugin
  backgroundMode: Media.BackgroundModePlugin
  textRecognition: Media.TextRecognitionPlugin

  barcodeScanner: Scanners.BarcodeScannerPlugin
  scanner: Scanners.SingleShotScannerPlugin
  tavrelQrcodeScan: Scanners.InnerScannerPlugin
  hardwareScanner: Scanners.HardwareScannerPlugin
  ble: Scanners.BlePlugin
  classicBluetooth: Scanners.ClassicBluetoothPlugin

  bluetoothPrinter: BluetoothPrinter
  sheetPrinter: SheetPrinter

  posPayment: PosPaymentPlugin
}

export type Plugins = BasicPlugins & Partial<DevicePlugins>
