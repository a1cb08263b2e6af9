import { showAlert } from '@/foundation/platform'

/**
 * A code that is scanned while the sale is on its way cannot be part of it. It waits: for the order
 * if the sale fails, and else the user is told, as those goods are on the counter unpaid.
 */
export function createLateCodes() {
  let late: string[] | undefined
  let isReported = false

  async function report(): Promise<void> {
    isReported = true
    const codes = late?.splice(0) ?? []
    if (codes.length === 0) return
    await showAlert(`提交后才扫到的${codes.length}件商品不在这张单据里：${codes.join('、')}`)
  }

  return {
    report,
    holdBack(code: string): boolean {
      late?.push(code)
      // The editor may stay open for its pictures. Nobody else would tell of this code.
      if (isReported) void report()
      return late !== undefined
    },
    close() {
      late ??= []
    },
    /** Gives the codes that have waited. */
    reopen(): string[] {
      const waited = late ?? []
      late = undefined
      return waited
    },
  }
}
