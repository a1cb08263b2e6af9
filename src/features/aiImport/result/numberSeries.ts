import { setting } from '@/domain/company/settings'
import { AppContext } from '@/foundation/core/appContext'
import { reportFailure } from '@/foundation/platform'
import { generateBarCodes, generateGoodsSns } from '../api'
import type { Road } from '../roads'
import { type Codes, codeNeedsOf } from '../rules/codes'
import type { ImportItem } from '../types'

/** A shop that shows its goods numbers gives them itself, unless it has them generated. */
export const mayGenerate = () =>
  !AppContext.industryConfig.showGoodsSn || setting('goodsSngennerator.enable')

interface Answer<Mark> {
  codes: string[]
  next: Mark
  /** The company has no such codes given. */
  isOff?: boolean
}

/** Each request goes on from the mark of the last answer, so they wait in line. */
function useSeries<Mark>(start: Mark, ask: (amount: number, mark: Mark) => Promise<Answer<Mark>>) {
  let mark = start
  let isOff = false
  let latest: Promise<unknown> = Promise.resolve()

  async function collect(amount: number): Promise<string[]> {
    const codes: string[] = []
    while (codes.length < amount && !isOff) {
      const before = mark
      const answer = await ask(amount - codes.length, mark)
      mark = answer.next
      isOff = answer.isOff ?? false
      codes.push(...answer.codes)
      if (mark === before) break
    }
    return codes
  }

  return {
    /** None where they cannot be had. */
    take(amount: number): Promise<string[]> {
      if (amount === 0) return Promise.resolve([])
      const asked = latest.then(() =>
        collect(amount).catch((error: unknown): string[] => {
          reportFailure(error)
          return []
        }),
      )
      latest = asked
      return asked
    },
    restart: () => void (latest = latest.then(() => (mark = start))),
  }
}

const BARCODE_PATH = '/admin/system/barcodeconfig/getMultipleNextBarcodeByNextBarcode.ac'
const SPU_BARCODE_PATH = '/admin/system/barcodeconfig/getMultipleSpuNextBarcodeByNextBarcode.ac'

/** The numbers and barcodes that the company has given to new goods. */
export function useNumberSeries({ goodsSnPath }: Pick<Road, 'goodsSnPath'>) {
  const numbers = useSeries(0, (amount, next) => generateGoodsSns(goodsSnPath, amount, next))

  // Two rules with one manufacturer code offer the same barcodes.
  const given = new Set<string>()
  const barCodeSeries = (path: string) =>
    useSeries('', async (amount, last) => {
      const { codes, ...answer } = await generateBarCodes(path, amount, last)
      const fresh = codes.filter((code) => !given.has(code))
      fresh.forEach((code) => given.add(code))
      return { ...answer, codes: fresh }
    })
  const barCodes = barCodeSeries(BARCODE_PATH)
  const spuBarCodes = barCodeSeries(SPU_BARCODE_PATH)

  return {
    generateMultipleGoodsSn: (amount: number) =>
      mayGenerate() ? numbers.take(amount) : Promise.resolve([]),
    /** For all new goods of a paper at once. */
    generateMultipleBarCode: (amount: number) =>
      mayGenerate() ? barCodes.take(amount) : Promise.resolve([]),
    isGiven: (barCode: string) => given.has(barCode),
    takeBarCodes: barCodes.take,
    takeSpuBarCodes: spuBarCodes.take,
    restart: () => [numbers, barCodes, spuBarCodes].forEach((series) => series.restart()),
  }
}

type NumberSeries = ReturnType<typeof useNumberSeries>

/** What the new SKUs of each goods item lack, by its key. One request of each series serves all. */
export async function takeCodes(
  series: NumberSeries,
  items: readonly ImportItem[],
  isBatch: boolean,
): Promise<Map<string, Codes>> {
  const needs = items.map((item) => ({ key: item.key, ...codeNeedsOf(item) }))
  const takeBarCodes = isBatch ? series.generateMultipleBarCode : series.takeBarCodes
  const [numbers, barCodes, spuBarCodes] = await Promise.all([
    series.generateMultipleGoodsSn(needs.flatMap((need) => need.numbers).length),
    takeBarCodes(needs.flatMap((need) => need.barCodes).length),
    series.takeSpuBarCodes(needs.filter((need) => need.needsSpuBarCode).length),
  ])
  const handOut = (codes: string[], keys: readonly string[]) =>
    new Map(keys.map((key) => [key, codes.shift() ?? '']))
  return new Map(
    needs.map((need) => [
      need.key,
      {
        numbers: handOut(numbers, need.numbers),
        barCodes: handOut(barCodes, need.barCodes),
        spuBarCode: need.needsSpuBarCode ? spuBarCodes.shift() : undefined,
      },
    ]),
  )
}
