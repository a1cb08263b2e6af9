/*
 * Runs the opening-balance form for any owner, with loading and saving supplied through the props.
 * The stored values fill the draft; `confirm` checks it, and `submit` reads the stored values once
 * more, merges them with the entry and saves. The window closes only after a save that gives a
 * truthy answer.
 */
import { reactive } from 'vue'
import { momentOf, RequestError, type SaveTicket } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { cut, roundHalfUp } from '@/foundation/core/numbers/exact'
import { moneyPlaces } from '@/foundation/core/numbers/money'
import { getDayBegin } from '@/foundation/core/time/dates'
import { keepBoth, showAlert, toastShow, useLoad, useSave, useWindow } from '@/foundation/platform'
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

/**
 * The amount may be missing, which keeps an empty field apart from a real 0.
 */
type Draft = Omit<EnteredOpening, 'initAmount'> & { initAmount?: number }

/** Only the day is shown and chosen. */
const dayOf = (time: number) => getDayBegin(time).getTime()

export function useOpeningBalance(props: OpeningBalanceProps, close: (isSaved: true) => void) {
  const blank: Draft = { initTime: dayOf(Date.now()), initRemark: '' }
  const draft = reactive({ ...blank })
  const { saving, run } = useSave()
  // Keeps the window from being dismissed while a save is under way.
  useWindow().beforeDismiss(async () => !saving.value)

  async function read(): Promise<Draft> {
    const { initAmount, initTime, initRemark } = await props.load()
    return filled<Draft>(blank, {
      initAmount: initAmount == null ? undefined : roundHalfUp(initAmount, moneyPlaces()),
      initTime: initTime ? dayOf(initTime) : undefined,
      initRemark,
    })
  }

  const stored = useLoad(async () => {
    const opened = await read()
    // Clears the amount first: if the new reading has none, `Object.assign` alone would leave the
    // earlier one standing.
    Object.assign(draft, { initAmount: undefined }, opened)
    return opened
  })

  async function submit(opened: Draft, entered: EnteredOpening, ticket: SaveTicket) {
    const { initAmount, initTime, initRemark } = await keepBoth(await read(), opened, entered)
    const opening = {
      initAmount: cut(initAmount ?? entered.initAmount, moneyPlaces()),
      initTime: atTimeOfDay(initTime, momentOf(ticket)),
      initRemark,
    }
    try {
      if (await props.save(opening, ticket)) close(true)
    } catch (error) {
      // A refusal also loads the stored values into the form again, without waiting for them; the
      // error still goes on to `run`.
      if (error instanceof RequestError && error.kind === 'refused') void stored.reload()
      throw error
    }
  }

  function confirm() {
    const { initAmount, initTime, initRemark } = draft
    const opened = stored.data.value
    // An amount of 0 is accepted; nothing can be confirmed before the first load has succeeded.
    if (!opened || initAmount === undefined) return toastShow('请输入正确的期初欠款金额')
    // The limit holds for both signs, and the limit itself still passes.
    if (Math.abs(initAmount) > LIMITAMOUNT) return showAlert('输入金额超出范围')
    // Cut to the day's start like the loaded time, so an unchanged day equals the opened one in
    // the merge.
    const entered = { initAmount, initTime: dayOf(initTime), initRemark: initRemark.trim() }
    return run((ticket) => submit(opened, entered, ticket))
  }

  return { draft, stored, saving, confirm }
}
