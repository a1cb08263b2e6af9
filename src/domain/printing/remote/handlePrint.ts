/*
 * Prints one queue item on the station's printer. It connects, describes the document, has the
 * server build commands for the connected printer's identity, and sends these as often as the
 * platform needs. The connection comes first because that identity is part of the request.
 */
import { device } from '@/foundation/core/device'
import { getPrintInstruct } from '../api'
import { connectBluetooth } from '../devices/connection'
import { catchingFailures, lackOfCommands } from '../devices/senders'
import { createAttempt, keepConnected } from '../devices/underWay'
import type { Outcome } from '../route/runBatch'
import { describeDocument } from '../source/printData'
import type { ChosenPrinter } from '../types'
import type { QueueItem } from './printQueue'
import { MOST_COPIES } from './remoteRules'

/** Prints one item by commands that the server builds, for as long as it `isWanted`. */
export function handlePrint(item: QueueItem, printer: ChosenPrinter, isWanted: () => boolean) {
  // One attempt is shared by `connectBluetooth` and `keepConnected`, so both deal with the same
  // connection.
  const attempt = createAttempt()
  const send = catchingFailures(async (orderSn): Promise<Outcome> => {
    const connection = await connectBluetooth(printer, attempt)
    if (!connection) return { result: 'failed', message: '设备连接失败' }
    const { plugin, identity } = connection
    const job = { orderType: Number(item.orderType), sn: orderSn }
    const request = await describeDocument(job, orderSn)
    const { printSortConfig } = item
    const reply = await getPrintInstruct({ ...request, printSortConfig }, identity)
    if (!reply.object?.cmdContent) return lackOfCommands(reply)

    // Android's printers, and the browser's, put out one copy for each send.
    const copies = Math.min(Number(item.printTimes) || 0, MOST_COPIES)
    // With '3' copies, Android sends three times, while a phone of another platform sends once and
    // gets the number as an argument. '12' is cut to 10, and a text that is no number counts as 0.
    const sends = device.platform === 'android' || !device.isPhone ? copies : 1
    const instructions = { ...reply, printerBrand: identity.brand }
    let message: string | undefined
    // `isWanted` is asked before each send, so an item whose time is up, or whose screen was left,
    // stops between two copies.
    for (let sent = 0; sent < sends && isWanted(); sent++) {
      message = await connection.send(() =>
        plugin.printInstructions(instructions, String(copies), printer.bleType),
      )
    }
    return { result: 'printed', message }
  })
  return keepConnected(attempt, () => send(item.orderSn))
}
