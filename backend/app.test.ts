/*
 * Checks that local host names get through and others are refused, even one merely beginning with
 * 127.0.0.1.
 */
import { expect, it } from 'vitest'
import { testShop } from './testShop'

it.each([
  ['127.0.0.1:8100', 200],
  ['localhost', 200],
  ['example.com:8100', 403],
  ['127.0.0.1.example.com', 403],
])('answers a request for the host %s with %d', async (host, status) => {
  expect((await testShop().app.request(`http://${host}/outside`)).status).toBe(status)
})
