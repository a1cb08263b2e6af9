import type { Release } from '@/plugins'

const MIN_CODE_LENGTH = 3

/** In a text field, only speed tells a scanner from a person. Elsewhere nobody else types. */
const MAX_GAP_MS = { inField: 50, elsewhere: 1000 }

type TextField = HTMLInputElement | HTMLTextAreaElement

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
export function onKeyboardCode(isWanted: () => boolean, hear: (code: string) => void): Release {
  let burst: Burst | undefined

  function onKey(event: KeyboardEvent): void {
    const { key = '', timeStamp } = event
    if (key === 'Shift' || key === 'CapsLock') return
    const field = fieldOf(event.composedPath()[0])
    const maxGap = field ? MAX_GAP_MS.inField : MAX_GAP_MS.elsewhere
    const running = burst && timeStamp - burst.lastKeyAt <= maxGap ? burst : undefined
    burst = undefined
    if (event.repeat || event.ctrlKey || event.metaKey) return
    if (!isWanted() || field?.hasAttribute('data-takes-codes')) return

    if (key.length === 1) {
      const start = running ?? { text: '', field, valueBefore: field?.value ?? '' }
      burst = { ...start, text: start.text + key, lastKeyAt: timeStamp }
    } else if (['Enter', 'Tab'].includes(key) && running && running.text.length >= MIN_CODE_LENGTH) {
      // The closing Enter would also press the button that was tapped last.
      event.preventDefault()
      event.stopPropagation()
      takeBackFromField(running)
      hear(running.text)
    }
  }

  document.addEventListener('keydown', onKey, true)
  return () => document.removeEventListener('keydown', onKey, true)
}
