/*
 * Prints labels in three ways: with commands fetched for the connected printer, through a cloud
 * printer, or as QR codes drawn by the sheet printer plugin. Each function prints nothing itself
 * but returns a Send for the caller to run. The two that use a connection fetch their data when
 * that runs and hand the plugin call to the connection's own send.
 */
import { lbCurrency } from '@/foundation/core/numbers/money'
import { pluginProxy } from '@/foundation/plugins'
import type { Connection } from '../devices/connection'
import { catchingFailures, cloudSender, lackOfCommands, type Send } from '../devices/senders'
import { printable } from '../layout/text'
import type { CloudPrinter } from '../types'
import {
  cloudPrintLabelData,
  getLabelPrinterType,
  getPrintInstructByLabelDetail,
  getQrCodeEntries,
} from './api'
import { goodsQRCodeConfiguration, type QrCodePrintSetting } from './rules/labelSettings'
import type { GoodsLabels, QrCodeEntry, QrCodeGoods } from './types'

/** The commands hold every copy, so they go once. */
export function printLabelsByInstruct(labels: GoodsLabels, connection: Connection): Send {
  const { plugin, printer, identity, send } = connection
  return catchingFailures(async (_orderSn, isLast) => {
    const macAddress = identity.macAddress?.toUpperCase()
    const modelStr = await getLabelPrinterType(printer.name)
    const reply = await getPrintInstructByLabelDetail(labels, { ...identity, macAddress, modelStr })
    // A reply without commands ends here, before the printer is reached.
    if (!reply.object?.cmdContent) return lackOfCommands(reply)
    const message = await send(() => plugin.printInstructions(reply, '1', printer.bleType), isLast)
    return { result: 'printed', message }
  })
}

/** Labels go to one printer: on several, each piece would get several. */
export const printLabelsOnCloud = (labels: GoodsLabels, [printer]: CloudPrinter[]): Send =>
  cloudSender(() => cloudPrintLabelData(labels, printer?.deviceId ?? '', printer?.brand))

/**
 * A range is shown only if both trade prices are known and differ: 10 and 12 give the two joined
 * by a tilde. If they are equal or one is missing, the entry's own price is used.
 */
function priceOf({ goodsPrice }: QrCodeEntry, goods?: QrCodeGoods): string {
  const { skuMinTradePrice: least, skuMaxTradePrice: most } = goods ?? {}
  const prices = least != null && most != null && least !== most ? [least, most] : [goodsPrice]
  return prices.map((price) => lbCurrency(price)).join('~')
}

export function printQrCodeLabels(
  labelArray: QrCodeGoods[],
  { printObj, checkColumns }: QrCodePrintSetting,
  { printer, send }: Connection,
): Send {
  return catchingFailures(async (_orderSn, isLast) => {
    // Labels follow the entries found, not the goods asked for, so goods without an entry get
    // none.
    const found = await getQrCodeEntries(labelArray.map(({ goodsSn }) => goodsSn))
    const entries = found.map((entry) => ({
      ...entry,
      goodsPrice: priceOf(
        entry,
        labelArray.find(({ goodsSn }) => goodsSn === entry.goodsSn),
      ),
    }))
    const plugin = pluginProxy.sheetPrinter
    if (!plugin || entries.length === 0) return { result: 'failed', message: '无打印数据' }
    const codes = goodsQRCodeConfiguration(entries, checkColumns)
    const times = String(printObj.times ?? 1)
    // A copy, so that the caller's setting keeps its footer as typed. An empty footer is passed on
    // as it is.
    const setting = { ...printObj, footer: printObj.footer && printable(printObj.footer) }
    const message = await send(
      () => plugin.printBRDQRcodeArray(setting, codes, times, printer.bleType),
      isLast,
    )
    return { result: 'printed', message }
  })
}
