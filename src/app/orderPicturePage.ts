import { openPage } from './shell/page'

/** A page without a user: the app frames it out of sight, and has it draw the picture of an order. */
const asked = new Promise<unknown>((resolve) => {
  // The app may ask before the rest of the page has arrived.
  addEventListener('message', ({ source, origin, data }: MessageEvent<unknown>) => {
    if (source === window.parent && source !== window && origin === location.origin) resolve(data)
  })
})

void openPage(async () => {
  const { drawAskedOrder } = await import('@/features/sales/parts/orderPicture/drawAskedOrder')
  window.parent.postMessage(await drawAskedOrder(asked), location.origin)
})
