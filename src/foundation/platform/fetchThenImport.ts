import { RequestError } from '@/foundation/core/http/requestError'

const PATIENCE_MS = 30_000

const isStyle = (address: string) => address.endsWith('.css')

/** What the page has been given so far. */
const linked = new Set(Array.from(document.querySelectorAll('link'), (link) => link.href))

const downloads = new Map<string, Promise<unknown>>()

async function bring(address: string, signal: AbortSignal, onPiece: () => void): Promise<void> {
  const response = await fetch(address, { signal })
  if (!response.ok) throw new Error(`${response.status}: ${address}`)
  const reader = response.body?.getReader()
  while (reader && !(await reader.read()).done) onPiece()
}

/**
 * Brings a file into the browser's cache, once for all that ask for it meanwhile. A request that got
 * stuck is ended and forgotten, so that the next tap sends a new one. One that is only slow goes on.
 */
function download(address: string): Promise<unknown> {
  const known = downloads.get(address)
  if (known) return known
  const connection = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const arrived = new Promise<void>((resolve, reject) => {
    function waitForMore() {
      clearTimeout(timer)
      timer = setTimeout(() => {
        connection.abort()
        reject(new Error(`No reply: ${address}`))
      }, PATIENCE_MS)
    }
    waitForMore()
    bring(address, connection.signal, waitForMore).then(resolve, reject)
  }).finally(() => {
    clearTimeout(timer)
    downloads.delete(address)
  })
  downloads.set(address, arrived)
  return arrived
}

/** The user gets her screen back by then. What is still on its way is there for a later tap. */
const patienceEnds = () => new Promise<never>((_, reject) => setTimeout(reject, PATIENCE_MS))

const loadingStyles = new Map<string, Promise<unknown>>()

function addLink(address: string): void {
  const link = document.createElement('link')
  link.rel = isStyle(address) ? 'stylesheet' : 'modulepreload'
  link.href = address
  document.head.appendChild(link)
  linked.add(link.href)
  if (!isStyle(address)) return

  const loaded = new Promise((resolve, reject) => {
    link.onload = resolve
    link.onerror = () => {
      link.remove()
      linked.delete(link.href)
      reject()
    }
  })
  loadingStyles.set(address, loaded)
}

/**
 * The build wraps every `import()` in this, and names the files that it needs. A browser remembers
 * a module that failed to load and never asks for it again, so none is imported before all of its
 * files have arrived. A screen that could not be opened without a network then opens with one.
 */
export async function fetchThenImport<Module>(
  importModule: () => Promise<Module>,
  files: string[] = [],
  importer?: string,
): Promise<Module> {
  const addresses = files.map((file) => new URL(file, importer).href)
  const missing = () => addresses.filter((address) => !linked.has(address))
  try {
    // The files of a phone's own package are always there, and `fetch` may not read them.
    if (/^https?:$/.test(location.protocol)) {
      const lacking = missing().map(download)
      if (lacking.length > 0) await Promise.race([Promise.all(lacking), patienceEnds()])
    }
    missing().forEach(addLink)
    await Promise.all(addresses.map((address) => loadingStyles.get(address)))
  } catch {
    throw new RequestError('noReply', { message: '页面加载失败，请检查网络后重试' })
  }
  return importModule()
}
