import { onSessionEnd } from '@/foundation/core/appContext'
import { getDmsDocument, getPrintConfigs } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { getCustomAttributes } from '@/domain/goods/api/goods'
import { printKindOf } from '../kinds'
import type { BlePrinterRule } from '../route/bleRules'
import type { PrintField, PrintKindConfig, PrintConfigs } from '../types'

/** Reads once for each session, and again after a failure. */
function oncePerSession<Value>(read: () => Promise<Value>): () => Promise<Value> {
  let reading: Promise<Value> | undefined
  onSessionEnd(() => (reading = undefined))
  return () => {
    const attempt = (reading ??= read())
    attempt.catch(() => {
      if (reading === attempt) reading = undefined
    })
    return attempt
  }
}

/** Runs after each sign-in. If it has failed there, the next print tries again. */
export const loadPrintConfigs = oncePerSession(async () => {
  const printConfigs = await getPrintConfigs<PrintConfigs>()
  ServerConfig.printConfigs = printConfigs
  ServerConfig.printModeConfigs = printConfigs['mobilePrintTemplate.ConfigList']
})

const blePrinterList = oncePerSession(() => getDmsDocument<BlePrinterRule[]>('blePrinterList'))
const customAttributes = oncePerSession(getCustomAttributes)

/** The kinds of document that can be printed, each with its print mode. */
export async function getPrintModeConfigs(): Promise<PrintKindConfig[]> {
  await loadPrintConfigs()
  return ServerConfig.printModeConfigs ?? []
}

/** What an order type can print. Where it has them, the company's own goods attributes follow the unit. */
export async function getPrintFields(orderType: number): Promise<PrintField[]> {
  await loadPrintConfigs()
  const fields = ServerConfig.printConfigs?.[`mobilePrintTemplate.${orderType}`] ?? []
  if (!printKindOf(orderType)?.hasGoodsAttributes) return fields
  const attributes = ((await unlessFailed(customAttributes())) ?? []).map(
    ({ columnName, name }) => ({
      name: columnName,
      cnName: name,
      isGoodsAttribute: true,
    }),
  )
  return fields.flatMap((field) => (field.name === 'unit' ? [field, ...attributes] : field))
}

/** Without the maker's table no printer is known by its name. */
export async function getBlePrinterList(): Promise<BlePrinterRule[]> {
  const rules = await blePrinterList().catch(() => [])
  return Array.isArray(rules) ? rules : []
}
