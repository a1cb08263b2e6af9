/*
 * Pins down the pure parts of the gesture lock: which point a finger hits, which drawings match a
 * stored pattern, and what a series of strokes leads to.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { firstStep, nextStep, type GestureMode } from './gestureSteps'
import { gridPoints, matchesStored, pointAt } from './pattern'

const OLD = [1, 2, 3, 6]
const NEW = [7, 5, 3, 2, 1]
const SHORT = [1, 2, 3]
const STORED = createHash('sha256').update('1,2,3,6').digest('hex')

// The numbers fit centres at 50, 150 and 250. The first finger is 24 off on both axes, about 34
// from the centre, and still hits: the area is a square, not the ring. At exactly 25 off it
// misses.
test.each([
  [{ x: 274, y: 174 }, 6],
  [{ x: 275, y: 150 }, undefined],
  [{ x: 50, y: 226 }, 7],
  [{ x: 100, y: 100 }, undefined],
])('a finger at %j hits point %s', (finger, index) => {
  expect(pointAt(gridPoints(3, 25), finger, 25)?.index).toBe(index)
})

// Order counts, a stored pattern may be a digest or a plain list, and an empty drawing does not
// match even an empty list.
test.each([
  [OLD, STORED, true],
  [[6, 3, 2, 1], STORED, false],
  [OLD, OLD, true],
  [SHORT, OLD, false],
  [[], [], false],
  [OLD, undefined, false],
])('the pattern %j against the stored %j: %s', (pattern, stored, matches) => {
  expect(matchesStored(pattern, stored)).toBe(matches)
})

// Each row folds its strokes through nextStep and checks only the last step.
test.each<[GestureMode, number[][], string, string?]>([
  ['set', [SHORT], '手势密码少于4位'],
  ['set', [SHORT, NEW], '请再次绘制解锁图案'],
  ['set', [NEW, SHORT, NEW], '已保存手势密码', 'patternChosen'],
  ['set', [NEW, OLD], '与上次绘制不一致，请重新绘制'],
  ['set', [NEW, OLD, NEW], '请再次绘制解锁图案'],
  ['reset', [NEW, NEW], '手势密码错误，还能输入3次'],
  ['reset', [OLD], '绘制新的解锁图案'],
  ['reset', [OLD, NEW], '请再次绘制新解锁图案'],
  ['reset', [OLD, NEW, NEW], '修改手势密码成功', 'patternChosen'],
  ['clear', [OLD], '关闭手势密码成功', 'turnedOff'],
  ['clear', [NEW, NEW, NEW, NEW, NEW], '手势密码错误，还能输入0次', 'lockedOut'],
  ['unlock', [NEW, NEW, NEW, NEW, OLD], '解锁成功', 'unlocked'],
])('%s, drawing %j, says %s', (mode, strokes, message, outcome) => {
  const step = strokes.reduce((step, stroke) => nextStep(step, stroke, STORED), firstStep(mode))
  expect([step.message, step.outcome]).toEqual([message, outcome])
})
