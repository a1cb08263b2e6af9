import { add } from '@/foundation/core/numbers/exact'
import { isTypeable, numberText, type NumberFormat } from '../numbers/typedNumber'

/** The keys row by row. `SIMPLE` has no point, and so enters whole numbers. */
export const keyModels = {
  SIMPLE: [
    ['1', '2', '3'],
    ['4', '5', '6'],
    ['7', '8', '9'],
    ['-', '0', '<'],
  ],
  PLUS: [
    ['1', '2', '3', '<'],
    ['4', '5', '6', '++'],
    ['7', '8', '9', '--'],
    ['-', '0', '.', 'C'],
  ],
}

function edited(text: string, key: string): string {
  const kept = text === '0' ? '' : text
  switch (key) {
    case '-':
      return kept.startsWith('-') ? kept.slice(1) : `-${kept}`
    case '.':
      if (kept.includes('.')) return kept
      return /\d/.test(kept) ? `${kept}.` : `${kept}0.`
    case '<':
      return kept.slice(0, -1)
    case 'C':
      return ''
    default:
      return (kept === '-0' ? '-' : kept) + key
  }
}

/**
 * The entered text after a key; before the first there is none. Digits replace a greyed value,
 * "加 1" and "减 1" count on from it. A key that would break the format does nothing.
 */
export function pressKey(
  text: string | undefined,
  key: string,
  format: NumberFormat,
  value?: number,
): string | undefined {
  const isStep = key === '++' || key === '--'
  const next = isStep ? numberText(add(value, key === '++' ? 1 : -1)) : edited(text ?? '', key)
  return isTypeable(next, format) ? next : text
}

const KEYBOARD_KEYS: Record<string, string> = {
  Backspace: '<',
  Delete: 'C',
  ArrowUp: '++',
  ArrowDown: '--',
  '。': '.',
}

/** The keypad's key for a key of a real keyboard. */
export function keyOfKeyboard(name: string): string | undefined {
  return /^[\d.-]$/.test(name) ? name : KEYBOARD_KEYS[name]
}
