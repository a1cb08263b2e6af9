import { isPayCode } from '@/foundation/core/codes/barcodes'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import type { BarCodeSummary } from '../rules/draft/goodsCodes'
import type { BarcodeInfo } from '../types/barcodeRules'

const QUIETLY = { ignoreError: true }

interface NextCode {
  nextBarcode: string
}

/** What the public barcode base knows of a code. */
export async function getBarcodeInfo(barcode: string): Promise<BarcodeInfo | undefined> {
  // One scanned by mistake could still be charged, and must not stand in an address.
  if (isPayCode(barcode)) return undefined
  const reply = await diraServices.get<Envelope<BarcodeInfo>>(
    '/admin/inner/goods/getBarcodeInfo.ac',
    { params: { barcode }, ...QUIETLY },
  )
  if (reply.statusCode !== 1 || !reply.object?.goodName) return undefined
  return filled<BarcodeInfo>({ goodName: '', spec: '', barcode }, reply.object)
}

/** The next code for a goods item with specs, or for a SKU. None while that rule is off. */
export async function getNextBarcode(rule: 'spu' | 'sku'): Promise<string | undefined> {
  const path =
    rule === 'spu'
      ? '/admin/system/barcodeconfig/getSpuNextBarcode.ac'
      : '/admin/system/barcodeconfig/getNextBarcode.ac'
  const reply = await diraServices.post<Envelope<NextCode>>(path, undefined, QUIETLY)
  return reply.statusCode === 1 || reply.content
    ? (accepted(reply)?.nextBarcode ?? undefined)
    : undefined
}

/** None while the rule is off. The codes are not reserved. */
export async function getNextSkuBarcodes(amount: number): Promise<string[]> {
  const reply = await diraServices.post<Envelope<NextCode[]>>(
    '/admin/system/barcodeconfig/getMultipleNextBarcode.ac',
    undefined,
    { params: { amount }, ...QUIETLY },
  )
  return reply.statusCode === 1
    ? (reply.object ?? []).flatMap((code) => code.nextBarcode ?? [])
    : []
}

export async function generateGoodsSn(): Promise<string> {
  const path = '/admin/inner/goods/generateOneGoodsSn.ac'
  const reply = await diraServices.post<Envelope<{ nextGoodsSn: string }>>(path)
  return accepted(reply)?.nextGoodsSn ?? ''
}

export async function generateMultipleGoodsSn(amount: number): Promise<string[]> {
  const path = '/admin/inner/goods/generateMultipleGoodsSn.ac'
  const options = { params: { amount } }
  return accepted(await diraServices.post<Envelope<string[]>>(path, undefined, options)) ?? []
}

/** The whole reply: the save goes on unless it names barcodes or a reason. */
export function checkBarCodeDuplicate(summary: BarCodeSummary) {
  const path = '/admin/inner/v2/goods/checkBarCodeDuplicate.ac'
  return diraServices.post<Envelope<{ barCode: string }[]>>(path, summary, QUIETLY)
}

/** Those of the barcodes that a stored unit carries. */
export async function findStoredBarCodes(barCodes: string[]): Promise<string[]> {
  const path = '/admin/inner/goods/queryGoodsUntiByBarCode.ac'
  const units = accepted(await diraServices.post<Envelope<{ barCode: string }[]>>(path, barCodes))
  return (units ?? []).flatMap(({ barCode }) => barCode ?? [])
}

/** Those of the numbers that goods of the company bear. */
export async function selectGoodsByGoodsSns(goodsSns: string[]): Promise<string[]> {
  const path = '/admin/inner/goods/selectGoodsByGoodsSns.ac'
  const { object } = await diraServices.post<Envelope<{ goodsSn: string }[]>>(path, goodsSns)
  return (object ?? []).flatMap(({ goodsSn }) => goodsSn ?? [])
}
