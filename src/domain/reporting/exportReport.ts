import { defineWindow } from '@/foundation/platform'
import type { ExportInParts } from './exportInParts/exportCtrl'

const openExport = defineWindow(() => import('./exportInParts/ExportWindow.vue'))

/** Offers a search's rows as workbooks, part by part or all in one. */
export const showExportReportPopup = (options: ExportInParts) => openExport({ options })
