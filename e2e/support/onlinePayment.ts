import type { App } from './app'
import { tap } from './controls'

/** Makes the browser a POS terminal. Call it before signing in. */
export async function becomeTerminal({ page, address }: App): Promise<void> {
  await page.goto(`${address}/app_index.html?pos=on`)
  await page.getByRole('button', { name: 'POS', exact: true }).waitFor()
  await page.goto('about:blank')
}

export const answerTerminal = (app: App, answer: '批准' | '拒绝') =>
  tap(app.screen.page().getByRole('dialog', { name: '模拟POS机' }), answer)

/** The next charge is carried out, but its answer is lost, and with it the connection for a while. */
export const loseCharge = (app: App) =>
  app.loseNextAnswer('/combinePay.ac', async () => {
    await app.loseNextRequest('/save/outcome.ac')
    await app.loseNextRequest('/getSalePayTrade.ac')
  })

interface KeptTrade {
  tradeSn: string
  payType: string
  amount: number
  tradeStatus: string
  refundStatus: string | null
}

/** The trades of documents that were made in the last hour, oldest first. */
export const recentTrades = ({ shops }: App) =>
  shops.web.all<KeptTrade>(
    `SELECT * FROM trades WHERE createTime > ? AND businessSn IN (SELECT ordersSn FROM documents)
     ORDER BY id`,
    Date.now() - 3_600_000,
  )
