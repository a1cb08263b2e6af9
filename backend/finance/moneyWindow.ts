import { createApp } from 'vue'
import { type MoneyWindowProps, useMoneyWindow } from '@/domain/ledger/money/moneyWindowCtrl'
import type { PartyKind } from '@/domain/ledger/partyKind'
import { visitKey } from '@/foundation/platform/visits'
import { windowKey } from '@/foundation/platform/windows/windows'

/** The window for money as a screen opens it, of a party or of one order. It closes once the money is booked. */
export async function openMoneyWindow(partyKind: PartyKind, partyId: number, ordersSn?: string) {
  let isOpen = true
  let shown!: ReturnType<typeof useMoneyWindow>
  const props: MoneyWindowProps = {
    partyKind,
    kind: partyKind.money.payment,
    party: { id: partyId, name: '' },
    order: ordersSn ? { ordersSn } : undefined,
  }
  function close() {
    if (isOpen) app.unmount()
    isOpen = false
  }
  const setup = () => void (shown = useMoneyWindow(props, close))
  const app = createApp({ setup, render: () => null })
  app.provide(windowKey, { guards: new Set() } as never)
  app.provide(visitKey, { guards: new Set(), windows: [] } as never)
  app.mount(document.createElement('div'))
  while (!shown.choices.data.value) await new Promise((resolve) => setTimeout(resolve))
  return { ...shown, close, isBooked: () => !isOpen }
}
