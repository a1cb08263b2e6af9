import type { SaveTicket } from '@/foundation/core/http'
import { showPrompt, useSave } from '@/foundation/platform'

interface NamePrompt<Saved> {
  name?: string
  /** Stands above the field. */
  message?: string
  placeholder?: string
  maxlength?: number
  check?: (name: string) => string | undefined
  /** Gives nothing when the name was refused, and has then told the user why. */
  save: (name: string, ticket: SaveTicket) => Promise<Saved | undefined>
}

/** Asks for a name until it is saved or the user gives up. A failure keeps what she typed. */
export async function promptName<Saved>(title: string, prompt: NamePrompt<Saved>) {
  const { saving, run } = useSave()
  let attempt: Promise<Saved | undefined> | undefined
  await showPrompt(title, {
    message: prompt.message,
    defaultText: prompt.name,
    placeholder: prompt.placeholder ?? '请输入名称',
    maxlength: prompt.maxlength,
    buttons: ['取消', '确认'],
    check: prompt.check,
    async save(name) {
      if (!saving.value) attempt = run((ticket) => prompt.save(name, ticket))
      return (await attempt) !== undefined
    },
  })
  // She may have closed the dialog while the name was on its way.
  return attempt
}
