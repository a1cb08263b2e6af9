import type { Right } from '@/foundation/core/constants/rights'
import {
  computed,
  inject,
  onScopeDispose,
  provide,
  ref,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { toastShow } from '@/foundation/platform'

/** What every field takes. */
export interface FieldProps {
  label: string
  /** A line of explanation below it. */
  hint?: string
  /** A question mark after the label calls it. */
  help?: () => unknown
  required?: boolean
  disabled?: boolean
  /** Without this right it can be read but not changed. */
  right?: Right
  /** Its problem is told by a toast on saving. The row is then only marked. */
  toasts?: boolean
}

/** Answers what is wrong with a value, or nothing. An empty field is not put to it. */
export type Rule<Value> = (value: Value) => string | false | undefined

export interface DecimalFieldProps extends FieldProps {
  rule?: Rule<number>
  placeholder?: string
  /** The company's price precision unless given. */
  places?: number
  negative?: boolean
  min?: number
  max?: number
  /** Shown after the number: "%", "箱", "/箱". */
  unit?: string
  keypad?: boolean
}

interface CheckedRow {
  element: Readonly<Ref<HTMLElement | null>>
  problem: () => string | false | undefined
  toasts: () => boolean | undefined
}

const formKey: InjectionKey<{ rows: Set<CheckedRow>; wasTried: Ref<boolean> }> = Symbol('form')

/** Gathers the fields that the calling component shows, at any depth. */
export function useForm() {
  const rows = new Set<CheckedRow>()
  const wasTried = ref(false)
  provide(formKey, { rows, wasTried })

  const topOf = (row: CheckedRow) => row.element.value?.getBoundingClientRect().top ?? 0

  /** Tells whether all fields are sound. If not, each says why, and the first comes into sight. */
  function validate(): boolean {
    const [first] = [...rows].filter((row) => row.problem()).sort((a, b) => topOf(a) - topOf(b))
    wasTried.value = !!first
    if (!first) return true
    first.element.value?.scrollIntoView({ block: 'nearest' })
    if (first.toasts()) toastShow(first.problem() || '')
    return false
  }

  return { validate }
}

/**
 * Joins a row to its form. Answers its problem, once the user has tried to save; in a row without
 * a form, once its value has been changed.
 */
export function useRowProblem(row: CheckedRow) {
  const form = inject(formKey, undefined)
  const wasTried = form?.wasTried ?? ref(false)
  if (!form) watch(row.problem, () => (wasTried.value = true))
  form?.rows.add(row)
  onScopeDispose(() => form?.rows.delete(row))
  return computed(() => wasTried.value && row.problem())
}

export const isLocked = ({ disabled, right }: FieldProps) => disabled || !getUserAccResource(right)

/** The part of a field's properties that its row takes. */
export function rowProps({
  label,
  hint,
  help,
  required,
  disabled,
  right,
  toasts,
}: FieldProps): FieldProps {
  return { label, hint, help, required, disabled, right, toasts }
}
