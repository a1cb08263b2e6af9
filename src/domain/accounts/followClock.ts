import { watch } from 'vue'
import { toDayjs } from '@/foundation/core/time/dates'
import { onNewDay } from '@/foundation/widgets'

/** A day that was picked begins at midnight. */
const isPicked = (time = Date.now()) => toDayjs(time).startOf('day').valueOf() === time

/** Money whose form waits over midnight for its amount would count yesterday. */
export function followClock(entry: { createTime?: number }, isEmpty: () => boolean): void {
  function follow() {
    if (isEmpty() && !isPicked(entry.createTime)) entry.createTime = Date.now()
  }
  onNewDay(follow)
  watch(isEmpty, follow)
}
