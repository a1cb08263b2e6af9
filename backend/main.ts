import { parseArgs } from 'node:util'
import { startServer } from './server'
import { ACCOUNTS } from './session/accounts'
import { openShops } from './shops'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8100' },
    data: { type: 'string', default: '.data' },
    live: { type: 'boolean' },
    goods: { type: 'string' },
    orders: { type: 'string' },
  },
})

const count = (text?: string) => (text ? Number(text) : undefined)
const shops = openShops(values.data, { goods: count(values.goods), orders: count(values.orders) })

function explainBusyPort(error: NodeJS.ErrnoException): never {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${values.port} is in use. Name another one: npm start -- --port 8200`)
  process.exit(1)
}

const options = { shops, port: Number(values.port), live: values.live }
const { address } = await startServer(options).catch(explainBusyPort)

const { owner, salesperson } = ACCOUNTS
const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
console.log(`
  Corvio is at ${address}

  Owner          ${owner.userName}  password ${owner.password}
  Salesperson    ${salesperson.userName}  password ${salesperson.password}  (few rights)
  Demonstration  one tap on the sign-in screen

  The back end is a stand-in for trying the app out. It listens to this machine only
  and keeps its shops in ${values.data}/; delete that folder to start afresh.
  It counts days in ${timeZone}; for a browser in another zone, start it with that TZ.
`)
