import { showPrompt } from '@/foundation/platform'

const FIGURE = /^(-?(\d+\.?\d*|\.\d+))?$/

/** One figure for many SKUs, as it was typed. It may be empty; nothing means cancelled. */
export function askBatchFigure(label: string, placeholder: string): Promise<string | undefined> {
  return showPrompt('批量操作', {
    message: `${label}:`,
    buttons: ['取消', '确认'],
    inputmode: 'decimal',
    maxlength: 12,
    placeholder,
    check: (text) => (FIGURE.test(text) ? undefined : '请输入数字'),
  })
}
