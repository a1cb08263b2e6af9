import { sessionStore } from '@/foundation/core/keyValueStore'
import { selectText } from '@/foundation/core/selectText'
import { sleep } from '@/foundation/core/time/clock'
import { PluginError } from './pluginError'
import type { BasicPlugins, Release } from './types'

function onVisibility(isHidden: boolean, hear: () => unknown): Release {
  const listener = () => document.hidden === isHidden && hear()
  document.addEventListener('visibilitychange', listener)
  return () => document.removeEventListener('visibilitychange', listener)
}

const neverHeard = (): Release => () => undefined

/**
 * Safari opens a tab and copies only for a tap. What follows a request no longer counts as hers, but
 * what a timer runs does, if she tapped within the last second.
 */
const backToTap = () => sleep(0)

async function openTab(url: string): Promise<void> {
  await backToTap()
  window.open(url, '_blank', 'noopener')
}

/** The older way, which also works on a page that is not served over HTTPS. */
function copyBySelection(text: string): boolean {
  const field = Object.assign(document.createElement('textarea'), { value: text, readOnly: true })
  field.style.cssText = 'position: fixed; top: 0; opacity: 0'
  document.body.append(field)
  field.focus()
  selectText(field)
  const isCopied = document.execCommand('copy')
  field.remove()
  return isCopied
}

let mayDownload: Promise<unknown> = Promise.resolve()

/** Hands a file to the browser's downloads. Safari drops one that another follows at once. */
function downloadInBrowser(address: string, name: string): Promise<void> {
  const handedOver = mayDownload.then(() =>
    Object.assign(document.createElement('a'), { href: address, download: name }).click(),
  )
  mayDownload = handedOver.then(() => sleep(200))
  return handedOver
}

export const basicPlugins: BasicPlugins = {
  app: {
    ready: () => Promise.resolve(),
    onPause: (hear) => onVisibility(true, hear),
    onResume: (hear) => onVisibility(false, hear),
    onBackButton: neverHeard,
    onOpenUrl: neverHeard,
    // A page may not close a tab that the user opened.
    exitApp: async () => location.assign('about:blank'),
  },

  secureStorage: {
    get: async (key) => sessionStore.get(key),
    async set(key, value) {
      if (!sessionStore.set(key, value)) throw new PluginError()
    },
    remove: async (key) => sessionStore.remove(key),
  },

  browser: { openInApp: openTab, openExternal: openTab },

  clipboard: {
    async copy(text) {
      await backToTap()
      try {
        await navigator.clipboard.writeText(text)
      } catch {
        if (!copyBySelection(text)) throw new PluginError()
      }
    },
    async paste() {
      try {
        return await navigator.clipboard.readText()
      } catch {
        throw new PluginError()
      }
    },
  },

  files: {
    async read(address) {
      try {
        const response = await fetch(address, { credentials: 'omit' })
        if (!response.ok) throw new PluginError()
        return await response.blob()
      } catch {
        throw new PluginError()
      }
    },
    async write(_folder, name, content) {
      const address = URL.createObjectURL(new File([content], name, { type: content.type }))
      await downloadInBrowser(address, name)
      return address
    },
    // The browser has offered to open it along with the download.
    open: () => Promise.resolve(),
  },
}
