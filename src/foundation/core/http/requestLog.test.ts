/*
 * Checks what loggedAddress strips: from an address on the own server only the value of smsCode,
 * from any other the query and all that follows it, line breaks included.
 */
import { expect, test } from 'vitest'
import { ServerConfig } from '../serverConfig'
import { loggedAddress } from './requestLog'

test.each([
  [`${ServerConfig.currentServer}/a.ac?smsCode=1234&page=2`, '/zel/a.ac?smsCode=&page=2'],
  ['https://network.example/grant?state=secret', 'https://network.example/grant'],
  ['sms:13800000000?body=bind\nhttps://s.example/x?key=1', 'sms:13800000000'],
])('of the address %j a log holds no secret', (address, logged) => {
  expect(loggedAddress(address).replace(location.origin, '')).toBe(logged)
})
