import type { Release } from '@/foundation/plugins'

const MIN_CODE_LENGTH = 3

/** Where a person may be typing, only speed tells a scanner from her. */
const MAX_GAP_MS = { shared: 50, alone: 1000 }

/** Whether codes are waited for, and whether a window such as the keypad takes keys as well. */
export type KeyUse = keyof typeof MAX_GAP_MS | 'unwanted'

type TextField = HTMLInputElement | HTMLTextAreaElement

interface CodeListener {
  keyUse(field?: TextField): KeyUse
  /** What follows may turn out to be a code. */
  onFirstKey?(): void
  hear(code: string): void
}

interface Burst {
  text: string
  lastKeyAt: number
  field?: TextField
  valueBefore: string
}

const fieldOf = (target: EventTarget | null | undefined) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : undefined

function takeBackFromField({ field, valueBefore }: Burst): void {
  if (!field) return
  field.value = valueBefore
  field.dispatchEvent(new Event('input', { bubbles: true }))
}

/**
 * Hears the scanners that pose as a keyboard: a run of keys that ends with Enter or Tab. What such
 * a run typed into a field is taken out again, unless the field has `data-takes-codes`.
 */
export function onKeyboardCode({ keyUse, onFirstKey, hear }: CodeListener): Release {
  let burst: Burst | undefined

  function onKey(event: KeyboardEvent): void {
    const { key = '', timeStamp } = event
    if (key === 'Shift' || key === 'CapsLock') return
    const field = fieldOf(event.composedPath()[0])
    const use = keyUse(field)
    // What she has just typed into a field is no part of the code that she scans beside it.
    const isAlone = use === 'alone' && !field && !burst?.field
    const maxGap = MAX_GAP_MS[isAlone ? 'alone' : 'shared']
    const running = burst && timeStamp - burst.lastKeyAt <= maxGap ? burst : undefined
    burst = undefined
    if (event.repeat || event.ctrlKey || event.metaKey) return
    if (use === 'unwanted' || field?.hasAttribute('data-takes-codes')) return

    if (key.length === 1) {
      if (!running) onFirstKey?.()
      const start = running ?? { text: '', field, valueBefore: field?.value ?? '' }
      burst = { ...start, text: start.text + key, lastKeyAt: timeStamp }
    } else if (
      ['Enter', 'Tab'].includes(key) &&
      running &&
      running.text.length >= MIN_CODE_LENGTH
    ) {
      // The closing Enter would also press the button that was tapped last.
      event.preventDefault()
      event.stopPropagation()
      takeBackFromField(running)
      hear(running.text)
    }
  }

  window.addEventListener('keydown', onKey, true)
  return () => window.removeEventListener('keydown', onKey, true)
}
