import { setting } from '@/domain/company/settings'
import { AppContext } from '@/foundation/core/appContext'
import { reportFailure } from '@/foundation/platform'
import { generateGoodsSns } from '../api'

/** A shop that shows its goods numbers gives them itself, unless it has them generated. */
const mayGenerate = () =>
  !AppContext.industryConfig.showGoodsSn || setting('goodsSngennerator.enable')

/** The series of new goods numbers. Each request goes on from the last answer, so they wait in line. */
export function useGoodsSnSeries(path: string) {
  let nextNumber = 0
  let latest: Promise<unknown> = Promise.resolve()

  async function ask(amount: number): Promise<string[]> {
    try {
      const { goodsSns, next } = await generateGoodsSns(path, amount, nextNumber)
      nextNumber = next
      return goodsSns
    } catch (error) {
      reportFailure(error)
      return []
    }
  }

  /** None where they cannot be had. */
  function generateMultipleGoodsSn(amount: number): Promise<string[]> {
    if (amount === 0 || !mayGenerate()) return Promise.resolve([])
    const asked = latest.then(() => ask(amount))
    latest = asked
    return asked
  }

  return { generateMultipleGoodsSn, restart: () => void (nextNumber = 0) }
}
