import { keepOpeningLink } from './openingLink'

declare global {
  interface Window {
    /** The phone calls it with the link that opened the app. */
    handleOpenURL(url: string): void
  }
}

function dialTappedNumber(event: MouseEvent) {
  const number = event.target instanceof Element && event.target.closest('.tellPhoneSpan')
  if (!(number instanceof HTMLElement)) return
  event.stopPropagation()
  window.open(`tel:${number.innerText.trim()}`, '_system')
}

/** The newest function that the type check allows. A web view that has it has the older ones too. */
const isUpToDate = () => 'toSorted' in Array.prototype

function offerReload(root: HTMLElement) {
  const button = document.createElement('button')
  button.textContent = '页面加载失败，请检查网络后点击重试'
  button.style.cssText =
    'width: 100%; height: 80vh; border: 0; background: none; text-align: center'
  button.onclick = () => location.reload()
  root.textContent = ''
  root.appendChild(button)
}

/**
 * Makes a page ready for the app and starts it. What an entry module imports directly runs before
 * the missing functions are there, so `start` loads the app on demand.
 */
export async function openPage(start: (root: HTMLElement) => Promise<void>): Promise<void> {
  // The entry page takes the root away from a web view that it sends elsewhere.
  const root = document.getElementById('app')
  if (!root) return

  window.handleOpenURL = keepOpeningLink
  // Caught on its way down, so that the row around a number does not open as well.
  document.addEventListener('click', dialTappedNumber, true)

  try {
    if (!isUpToDate()) await import('./missingFunctions')
    // Beside the start screen, which stays until there is something to show.
    const host = root.appendChild(document.createElement('div'))
    host.style.height = '100%'
    await start(host)
  } catch (error) {
    console.warn(error)
    offerReload(root)
  }
}
