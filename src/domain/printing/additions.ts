import type { PrintKind } from './kinds'
import type { LabelTemplate, EditorMode } from './labels/types'
import type { SheetSettings } from './parcels/sheetGrid'
import type { SheetReceiver } from './parcels/types'
import type { BatchPrintConfig } from './route/pacing'
import type { Channel } from './settings/deviceSettings'
import type { PrintJob, PrintKindConfig, PrintConfigs } from './types'

interface PrintPageParams {
  /** The template to edit or to copy, as the JSON text of its `orderType`, `templateType` and `id`. */
  query: { currentCustomTemplate?: string; client: string }
}

declare module '@/foundation/platform/screens' {
  interface ScreenParams {
    'eventmenu.bluetoothPrintList': { job: PrintJob; checkedOrderPrintType?: Channel }
    'eventmenu.printSetting': Record<string, never>
    'eventmenu.printSettingDetail': { typeId: number }
    'eventmenu.printSettingDetailForExpress': { typeId: number }
    'eventmenu.qrCodeSetting': { typeId: number }
    'eventmenu.printBarCode': { goodsSn?: string; ordersSn?: string }
    'eventmenu.printCustomLabel': Record<string, never>
    'eventmenu.sub_print_addCustomTemplate': PrintPageParams
    'eventmenu.sub_print_customLabelDetail': PrintPageParams
    /** The screen writes the typed copies into `printRun`. */
    'eventmenu.printSettingDetailForPackeLabel': { printRun?: { copies: number } }
    /** `templateType` names the one in use. */
    'eventmenu.printForPackeLabelList': { templateType?: string }
    'eventmenu.printForPackeLabelEdit': { type?: EditorMode; printTemplate?: LabelTemplate }
    'eventmenu.printTask': Record<string, never>
    'eventmenu.remotePrint': Record<string, never>
  }
}

declare module '@/foundation/platform/events' {
  interface AppEvents {
    /** This template was chosen or saved, and is for the setting screen to show. */
    printForPackeLabelTemplate: LabelTemplate
    printForPackeLabelTemplateDeleted: LabelTemplate
    /** A print of this order has been counted. `getOrderPrintCounts` tells the new figure. */
    refreshSaleOrderPrintCounts: { sn: string }
  }
  interface StaleMarks {
    labelTemplates: undefined
    expressOrders: undefined
  }
}

declare module '@/foundation/core/serverConfig' {
  interface ServerConfigRecord {
    printConfigs?: PrintConfigs
    printModeConfigs?: PrintKindConfig[]
  }
  interface CommonConfig {
    longQrLinkList?: string[]
    /** Seconds that an iPhone waits after each waybill of a run. */
    eOrderPrintTime?: number
    batchPrintConfig?: BatchPrintConfig
  }
}

declare module './types' {
  interface PrintJob {
    /** In place of the saved template's. Read for each print: she may change them on the way to it. */
    sheetSettings?: () => Promise<SheetSettings>
    /** The sheets' receivers, where the caller has them in hand. */
    receivers?: SheetReceiver[]
    /** The numbers are those of express orders, even if there is only one. */
    isOfExpressOrders?: boolean
    /** A single waybill is asked for before the printer is opened, and without naming it. */
    isForAnyPrinter?: boolean
  }
}

declare module '@/foundation/platform/rooms' {
  interface Room {
    prints?: PrintKind[]
  }
}
