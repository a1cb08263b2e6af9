/*
 * Lets a browser act as a POS terminal, on request or because it remembers a channel. Joining sets
 * the channel and the device description, installs the payment plugin and puts a button on the
 * edge of the page. The button and each payment open the same panel, where the channel can be
 * changed; only a payment passes a request and waits for the verdict.
 */
import { device } from '@/foundation/core/device'
import { remembered } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { defineWindow } from '@/foundation/platform'
import { installPlugins, PluginError, type PosAnswer, type PosRequest } from '@/foundation/plugins'
import { POS_CHANNEL } from '@/foundation/plugins/posTerminal'

const openPanel = defineWindow(() => import('./PosPanel.vue'))

const chosenChannel = remembered('browserPosChannel', { for: 'device' })
/** The stand-in's common configuration lists this among its terminals. */
const MODEL = 'Browser POS'

function chooseChannel(channel: string): void {
  chosenChannel.value = channel
  ServerConfig.androidChannel = channel
}

async function payAction(request: PosRequest): Promise<PosAnswer> {
  const isApproved = await openPanel({ request, chooseChannel })
  // This test has to come first: `undefined` is falsy too, so a closed panel would otherwise pass
  // for a refusal.
  if (isApproved === undefined) return { cancelled: true }
  if (!isApproved) throw new PluginError('模拟POS机拒绝了这次操作')
  return { traceNo: String(Date.now()) }
}

function addHandle(): void {
  const handle = document.createElement('button')
  handle.textContent = 'POS'
  handle.style.cssText = `position: fixed; top: 40%; left: 0; padding: 10px 1px; font-size: 11px;
    writing-mode: vertical-rl; border-radius: 0 6px 6px 0;
    background: var(--color-text); color: var(--color-on-dark)`
  handle.addEventListener('click', () => void openPanel({ chooseChannel }))
  document.body.append(handle)
}

/** `?pos=on` in the address makes this browser a POS terminal, until it is opened with `?pos=off`. */
export function joinBrowserTerminal(): void {
  const wish = new URLSearchParams(location.search).get('pos')
  // The choice is cleared before it is read below, so `off` beats a remembered channel.
  if (wish === 'off') chosenChannel.value = undefined
  // A remembered channel beats the default, so opening with `on` again does not undo a choice made
  // in the panel. With neither, the browser stays as it is.
  const channel = chosenChannel.value ?? (wish === 'on' && POS_CHANNEL.fuyou)
  if (!channel) return
  chooseChannel(channel)
  device.description = MODEL
  installPlugins({ posPayment: { payAction, payActionForFuyou: payAction } })
  addHandle()
}
