/*
 * Removes from a page, before any of its own scripts run, the functions listed in a table, then
 * changes how events can be listened to. The table is handed over as an argument because the
 * callback runs in the browser, where this module's constants do not exist. Register it before
 * navigating: a page that is already loaded stays as it is.
 */
import type { Page } from '@playwright/test'

/**
 * What came to iPhones after iOS 12, or never, as far as an app like ours could use it. The functions of
 * the language are among it, and those that our shell brings along.
 */
const LACKING: Record<string, string> = {
  window: `AggregateError AudioContext BarcodeDetector BigInt BroadcastChannel ClipboardItem
    CompressionStream DecompressionStream FinalizationRegistry IntersectionObserver MediaRecorder
    Notification PointerEvent ResizeObserver SharedWorker URLPattern WeakRef cancelIdleCallback
    globalThis queueMicrotask reportError requestIdleCallback scheduler structuredClone visualViewport`,
  AbortSignal: 'abort any timeout',
  'AbortSignal.prototype': 'reason throwIfAborted',
  'Array.prototype': 'at findLast findLastIndex toReversed toSorted toSpliced with',
  'Blob.prototype': 'arrayBuffer bytes stream text',
  'CSSStyleSheet.prototype': 'replace replaceSync',
  'CanvasRenderingContext2D.prototype': 'filter letterSpacing reset roundRect',
  'Crypto.prototype': 'randomUUID',
  'Document.prototype': 'adoptedStyleSheets exitFullscreen replaceChildren startViewTransition',
  'Element.prototype':
    'animate replaceChildren requestFullscreen setPointerCapture toggleAttribute',
  'HTMLDialogElement.prototype': 'close show showModal',
  'HTMLElement.prototype': 'enterKeyHint hidePopover inert popover showPopover',
  'HTMLFormElement.prototype': 'requestSubmit',
  'HTMLImageElement.prototype': 'loading',
  'HTMLInputElement.prototype': 'showPicker',
  'IDBFactory.prototype': 'databases',
  'IDBTransaction.prototype': 'commit',
  'InputEvent.prototype': 'isComposing',
  Intl: 'DisplayNames DurationFormat ListFormat Locale PluralRules RelativeTimeFormat Segmenter',
  Map: 'groupBy',
  'Navigator.prototype': `clipboard connection contacts credentials locks maxTouchPoints mediaSession
    permissions share storage userAgentData vibrate wakeLock`,
  Object: 'fromEntries groupBy hasOwn',
  Promise: 'allSettled any try withResolvers',
  Response: 'json',
  'Set.prototype': 'difference intersection isSubsetOf isSupersetOf union',
  'String.prototype': 'at matchAll replaceAll',
  'TextEncoder.prototype': 'encodeInto',
  URL: 'canParse parse',
}

/** Makes the page's next start that of an iPhone with iOS 12, as far as its functions go. */
export const useOldIphone = (page: Page) =>
  page.addInitScript((lacking) => {
    for (const [path, names] of Object.entries(lacking)) {
      // Walks from `window` to the object that holds the names: "Blob.prototype" gives
      // `window.Blob`, then its `prototype`, while "window" gives the window itself. An owner must
      // still exist when its turn comes, or the deletion throws.
      const owner = path
        .split('.')
        .reduce<object>((from, name) => Reflect.get(from, name) as object, window)
      // The longer lists run over several lines, hence the split at any run of whitespace.
      // `Reflect.deleteProperty` passes over a name this browser never had, and returns false
      // instead of throwing if one cannot be deleted.
      for (const name of names.split(/\s+/)) Reflect.deleteProperty(owner, name)
    }
    // The method is inherited from `EventTarget`, so there is nothing to delete here. An own
    // `undefined` hides it for media queries alone.
    Object.assign(MediaQueryList.prototype, { addEventListener: undefined })
    // Only construction is trapped, which also stops classes that extend it. Reading `prototype`
    // still reaches the real one, as the lines below need.
    window.EventTarget = new Proxy(EventTarget, {
      construct() {
        throw new TypeError('EventTarget is not a constructor')
      },
    })
    const listen = EventTarget.prototype.addEventListener
    // A listener for "pointerdown" is dropped without an error, while "click" goes through to the
    // kept original. It is a `function` so that `this` stays the element listened to.
    EventTarget.prototype.addEventListener = function (type: string, ...rest) {
      if (!type.startsWith('pointer')) listen.call(this, type, ...rest)
    }
  }, LACKING)
