import { toastShow } from './toast'

/** Runs the action when the user holds the right, or every one of several. Else she is told. */
export function filterAccessControl<Outcome>(
  action: () => Outcome,
  allowed: boolean | readonly boolean[],
  hint = '请联系管理员获取权限',
): Outcome | undefined {
  if ([allowed].flat().every(Boolean)) return action()
  toastShow(hint)
  return undefined
}
