/*
 * Holds the rules of the gesture dialogue as pure functions, without canvas or storage. firstStep
 * gives the opening state for a mode, and nextStep derives a new state from the last one, the
 * drawing and the stored pattern. While wantsStored is set the drawing is checked against the
 * stored pattern; after that, or from the start in 'set', a new pattern is drawn twice.
 */
import { matchesStored, validatePassword, type Pattern } from './pattern'

export type GestureMode = 'set' | 'reset' | 'clear' | 'unlock'

/** Where the user stands between two strokes. */
export interface GestureStep {
  mode: GestureMode
  message: string
  /** Whether the last stroke was refused. */
  isRefused: boolean
  /** The stored pattern is what is asked for now. */
  wantsStored: boolean
  triesLeft: number
  /** The first drawing of a new pattern, which the next one must repeat. */
  firstDrawing?: Pattern
  outcome?: 'patternChosen' | 'turnedOff' | 'unlocked' | 'lockedOut'
}

const MAX_TRIES = 5
const MIN_POINTS = 4

/**
 * At least one try is left, even if 5 wrong ones are remembered. Starting from 0, the next miss
 * would give -1 and pass by the test for 0 that locks the user out.
 */
export const firstStep = (mode: GestureMode, wrongTries = 0): GestureStep => ({
  mode,
  message: mode === 'reset' ? '绘制旧解锁图案' : '绘制解锁图案',
  isRefused: false,
  wantsStored: mode !== 'set',
  triesLeft: Math.max(1, MAX_TRIES - wrongTries),
})

type Change = Partial<GestureStep>

function afterWrongPattern(step: GestureStep): Change {
  const triesLeft = step.triesLeft - 1
  return {
    triesLeft,
    isRefused: true,
    message: `手势密码错误，还能输入${triesLeft}次`,
    outcome: triesLeft === 0 ? 'lockedOut' : undefined,
  }
}

function afterStoredPattern({ mode }: GestureStep): Change {
  if (mode === 'reset') return { message: '绘制新的解锁图案', wantsStored: false }
  if (mode === 'clear') return { message: '关闭手势密码成功', outcome: 'turnedOff' }
  return { message: '解锁成功', outcome: 'unlocked' }
}

/**
 * A repeat that is too short is refused but keeps firstDrawing, so she can simply repeat again. A
 * repeat that differs clears it, and the next drawing counts as the first.
 */
function afterNewPattern({ mode, firstDrawing }: GestureStep, pattern: Pattern): Change {
  const isReset = mode === 'reset'
  if (pattern.length < MIN_POINTS) return { isRefused: true, message: '手势密码少于4位' }
  if (!firstDrawing) {
    return {
      firstDrawing: pattern,
      message: isReset ? '请再次绘制新解锁图案' : '请再次绘制解锁图案',
    }
  }
  if (!validatePassword(firstDrawing, pattern)) {
    return { firstDrawing: undefined, isRefused: true, message: '与上次绘制不一致，请重新绘制' }
  }
  return { message: isReset ? '修改手势密码成功' : '已保存手势密码', outcome: 'patternChosen' }
}

export function nextStep(step: GestureStep, pattern: Pattern, stored: unknown): GestureStep {
  const check = matchesStored(pattern, stored) ? afterStoredPattern : afterWrongPattern
  const change = step.wantsStored ? check(step) : afterNewPattern(step, pattern)
  // isRefused is reset for each stroke unless the change sets it. Fields that a change does not
  // name carry over, while one given as undefined, like firstDrawing after a mismatch, is cleared.
  return { ...step, isRefused: false, ...change }
}
