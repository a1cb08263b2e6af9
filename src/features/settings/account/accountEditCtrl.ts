/*
 * Holds the logic of two forms on the user's own account, one for her details and one for her
 * password. Saving the details reads the stored record again, merges it with the opened and the
 * typed values, sends the result and only then updates the session's user. The password form
 * checks the new text, and sends and keeps digests instead of what was typed.
 */
import { computed, reactive, watch } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { RequestError } from '@/foundation/core/http'
import { refilled } from '@/foundation/core/http/sent'
import { passwordDigest } from '@/foundation/core/password'
import { validatePassword } from '@/foundation/core/text/validation'
import { keepBoth, markStale, toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { storageService } from '@/foundation/session/storageService'
import { useForm, useUnsavedGuard } from '@/foundation/widgets'
import { getOwnAccount, savePassword, updateAccountDetail } from './api'
import type { AccountChanges } from './types'

/**
 * Both sides of a comparison pass through here, so " Ann " and "Ann" count as the same name. The
 * remark keeps its spaces, and a missing email stays undefined.
 */
const changesOf = ({ userName, realName, email, remark }: AccountChanges): AccountChanges => ({
  userName: userName.trim(),
  realName: realName.trim(),
  email: email?.trim(),
  remark,
})

export function useAccountDetail() {
  const { back } = useScreen()
  const account = useLoad(getOwnAccount)
  // The values as they were loaded: the base against which `save` tells her edits from changes
  // made elsewhere.
  let opened: Partial<AccountChanges> = {}
  const edited = reactive<AccountChanges>({ userName: '', realName: '' })
  const form = useForm()
  const { markSaved } = useUnsavedGuard(() => edited)
  const { saving, run } = useSave()

  // Each load overwrites the form. `markSaved` comes after the assignment, so that the loaded
  // values are the state the unsaved guard compares with.
  watch(account.data, (loaded) => {
    if (loaded) opened = changesOf(loaded)
    Object.assign(edited, opened)
    markSaved()
  })

  function follow({ userName, realName }: AccountChanges) {
    const user = AppContext.mainUserInfo
    if (user) AppContext.mainUserInfo = { ...user, userName, realName }
    // The next start signs in by the remembered name.
    const isRemembered = storageService.getAccount() === account.data.value?.userName
    // Compared with the name as loaded, because the remembered one is still the old name at this
    // point.
    if (isRemembered && !AppContext.isExperience) storageService.setAccount(userName)
  }

  const save = () =>
    form.validate() &&
    run(async (ticket) => {
      // The owner may have changed her record of the staff since it was opened.
      const told = await getOwnAccount()
      // `getOwnAccount` fills a missing name with an empty text, so this stops the save before
      // blanks are merged into the record.
      if (!told.userName) throw new RequestError('badReply')
      const stored = changesOf(refilled(told, opened))
      const changes = await keepBoth(stored, opened, changesOf(edited))
      await updateAccountDetail(changes, ticket)
      follow(changes)
      markSaved()
      markStale('ownAccount')
      toastShow('保存成功', { duration: 'short' })
      await back()
    })

  return { account, edited, saving, save }
}

export function usePasswordModify() {
  const { back } = useScreen()
  // The screen tells its own problems: in a form that is never checked, the fields stay silent.
  useForm()
  const typed = reactive({ current: '', next: '' })
  const { saving, run } = useSave()

  function save() {
    const { valid, message } = validatePassword(typed.next)
    if (!valid) return toastShow(message)
    return run(async (ticket) => {
      const digest = passwordDigest(typed.next)
      await savePassword(passwordDigest(typed.current), digest, ticket)
      if (!AppContext.isExperience) await storageService.setPassword(digest)
      toastShow('密码修改成功', { duration: 'short' })
      await back()
    })
  }

  return { typed, isFilled: computed(() => !!typed.current && !!typed.next), saving, save }
}
