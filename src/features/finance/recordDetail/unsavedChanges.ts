import { onBeforeUnmount, type Ref } from 'vue'
import { deepCopy, withOwnChanges } from '@/foundation/core/collections/records'

/** What was typed into a correction whose record has changed under it, until the next form has it. */
export interface UnsavedChanges<Entry extends object> {
  left?: { opened: Entry; edited: Entry }
}

interface Form<Entry extends object> {
  isDirty: Readonly<Ref<boolean>>
  read(): Entry
  write(entry: Entry): void
  /** Members that only make sense together. */
  groups?: readonly (readonly (keyof Entry & string)[])[]
}

/** A form that starts anew on the changed record goes on with what the user had typed into the last. */
export function keepUnsaved<Entry extends object>(
  unsaved: UnsavedChanges<Entry>,
  { isDirty, read, write, groups }: Form<Entry>,
): void {
  const opened = deepCopy(read())
  const { left } = unsaved
  unsaved.left = undefined
  if (left) write(withOwnChanges<Entry>(opened, left.opened, left.edited, groups))
  onBeforeUnmount(() => {
    if (isDirty.value) unsaved.left = { opened, edited: deepCopy(read()) }
  })
}
