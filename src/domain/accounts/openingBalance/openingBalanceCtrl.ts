import { reactive } from 'vue'
import { RequestError, type SaveTicket } from '@/foundation/core/http'
import { cut, roundHalfUp } from '@/foundation/core/numbers/exact'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { showAlert, toastShow, useLoad, useSave, useWindow } from '@/foundation/platform'
import { atTimeOfDay, LIMITAMOUNT } from '../rules/entries'
import type { OpeningBalance } from '../types'

export interface EnteredOpening {
  initAmount: number
  initTime: number
  initRemark: string
}

export interface OpeningBalanceProps {
  label: string
  /** Whose it is. */
  owner: string
  hint: string
  minDate?: Date
  load: () => Promise<OpeningBalance>
  /** Gives nothing when it was not saved, and has then told the user why. */
  save: (opening: EnteredOpening, ticket: SaveTicket) => Promise<unknown>
}

export function useOpeningBalance(props: OpeningBalanceProps, close: (isSaved: true) => void) {
  const draft = reactive<Omit<EnteredOpening, 'initAmount'> & { initAmount?: number }>({
    initTime: Date.now(),
    initRemark: '',
  })
  const { saving, run } = useSave()
  useWindow().beforeDismiss(async () => !saving.value)

  const stored = useLoad(async () => {
    const { initAmount, initTime, initRemark } = await props.load()
    draft.initAmount = initAmount == null ? undefined : roundHalfUp(initAmount, moneyPlaces())
    draft.initTime = initTime || Date.now()
    draft.initRemark = initRemark ?? ''
    return true
  })

  async function submit(initAmount: number, ticket: SaveTicket) {
    const opening = {
      initAmount: cut(initAmount, moneyPlaces()),
      initTime: atTimeOfDay(draft.initTime, Date.now()),
      initRemark: draft.initRemark.trim(),
    }
    try {
      if (await props.save(opening, ticket)) close(true)
    } catch (error) {
      if (error instanceof RequestError && error.kind === 'refused') void stored.reload()
      throw error
    }
  }

  function confirm() {
    const { initAmount } = draft
    if (initAmount === undefined) return toastShow('请输入正确的期初欠款金额')
    if (Math.abs(initAmount) > LIMITAMOUNT) return showAlert('输入金额超出范围')
    return run((ticket) => submit(initAmount, ticket))
  }

  return { draft, stored, saving, confirm }
}
