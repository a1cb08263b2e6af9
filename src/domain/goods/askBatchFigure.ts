import { showPrompt } from '@/foundation/platform'

const FIGURE = /^(-?(\d+\.?\d*|\.\d+))?$/

interface FigureOptions {
  message?: string
  buttons?: readonly [string, string]
  placeholder?: string
}

/** A figure as it was typed. It may be empty; nothing means cancelled. */
export const askFigure = (title: string, options: FigureOptions = {}) =>
  showPrompt(title, {
    inputmode: 'decimal',
    maxlength: 12,
    ...options,
    check: (text) => (FIGURE.test(text) ? undefined : '请输入数字'),
  })

/** One figure for many SKUs. */
export const askBatchFigure = (label: string, placeholder: string) =>
  askFigure('批量操作', { message: `${label}:`, buttons: ['取消', '确认'], placeholder })
