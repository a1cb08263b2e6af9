import { reactive } from 'vue'
import { openDialog } from '@/foundation/platform'
import ProgressBox, { type ProgressState } from './ProgressBox.vue'

/**
 * Shows how far long work is and holds off taps, until the work has ended however it ends, or until
 * the user puts a `closable` box away.
 */
export async function withProgress<Result>(
  text: string,
  work: (report: (fraction: number, text?: string) => void) => Promise<Result>,
  { stop, closable }: Pick<ProgressState, 'stop'> & { closable?: boolean } = {},
): Promise<Result> {
  const state = reactive<ProgressState>({ text, percent: 0, stop })
  const closed = openDialog(ProgressBox, { state, closable })
  try {
    return await work((fraction, line = text) => {
      state.percent = Math.min(100, fraction * 100)
      state.text = line
    })
  } finally {
    state.isOver = true
    await closed
  }
}
