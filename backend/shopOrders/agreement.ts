/*
 * Serves one fixed page on which the merchant agrees to the protocol. Its button writes to
 * localStorage and sends nothing to the backend, so the agreement holds for that browser only.
 */
import { openEndpoint } from '../frame/area'

/**
 * The page's script uses this as its storage key, so the app must look for exactly the same text.
 */
const AGREED = 'isAgreePurchaseMarketProtocol'

/** Only this page notes on the device that the merchant has agreed, and the app looks there. */
const page = `<!doctype html>
  <html lang="zh-CN">
    <meta name="viewport" content="width=device-width, initial-scale=1">
    <title>采购市场商家协议</title>
    <style>
      body { margin: 0; padding: 16px; color: #1b1f23; font: 15px/1.6 sans-serif }
      button { width: 100%; height: 44px; border: 0; border-radius: 8px; background: #33cbcc; color: #06393a; font: inherit }
    </style>
    <h1>采购市场商家协议</h1>
    <p>同意后即可处理采购市场的订单。试用环境只提供这一页示意。</p>
    <button>同意</button>
    <script>
      document.querySelector('button').onclick = ({ target }) => {
        localStorage.setItem('${AGREED}', 'true')
        target.textContent = '已同意，请返回应用'
      }
    </script>
  </html>`

export const agreementPage = openEndpoint(
  '/purchaseMarket/protocol/businessProtocol.html',
  () => new Response(page, { headers: { 'Content-Type': 'text/html; charset=utf-8' } }),
)
