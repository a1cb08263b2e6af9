import { expect, it } from 'vitest'
import { cameraProblem, readManualCode } from './rules'

const sound = { deviceName: '门口', serialNo: '203000118', validateCode: 'ABCDEF' }
const others = [{ serialNo: '203000117' }]

it.each([
  [{ deviceName: '' }, '请检查设备名称'],
  [{ serialNo: '20300011' }, '序列号必须是9位数字'],
  [{ validateCode: 'abcdef' }, '验证码必须是6位大写字母'],
  [{ serialNo: '203000117' }, '该序列号已被添加到设备管理，不能重复添加'],
  [{}, undefined],
])('a new camera with %j: %s', (change, problem) => {
  expect(cameraProblem({ ...sound, ...change }, others)).toBe(problem)
})

it('asks only for the name of a camera that is changed', () => {
  expect(cameraProblem({ deviceName: '门口', serialNo: '', validateCode: '' })).toBeUndefined()
})

it('reads the code in the manual', () => {
  expect(readManualCode('http203000118\rXABCDEF CT4S')).toEqual({
    serialNo: '203000118',
    validateCode: 'ABCDEF',
  })
  expect(readManualCode('6901234567892')).toBeUndefined()
})
