/*
 * Starts the back end from the command line. It reads the options, opens the shops in the data
 * folder, starts the server on them and prints the address with the accounts to sign in with. The
 * steps depend on each other in that order, and a failure in opening or starting ends the program
 * before the welcome text appears.
 */
import { parseArgs } from 'node:util'
import { OUTSIDE_PATH } from './frame/outside'
import { startServer } from './server'
import { ACCOUNTS } from './session/accounts'
import { holdsOnlyOtherShops, openShops } from './shops'

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8100' },
    data: { type: 'string', default: '.data' },
    live: { type: 'boolean' },
    goods: { type: 'string' },
    orders: { type: 'string' },
  },
})

/**
 * An option left out stays undefined, so that it can be told from a size that was asked for:
 * "--goods 500" gives 500.
 */
const count = (text?: string) => (text ? Number(text) : undefined)
const size = { goods: count(values.goods), orders: count(values.orders) }

function openOrExplain() {
  // Asked before opening, because opening is what makes the new shops that the message announces.
  if (holdsOnlyOtherShops(values.data, size)) {
    console.log(
      `\n  The shops in ${values.data}/ are of another version or size. They stay; new ones are made.`,
    )
  }
  try {
    return openShops(values.data, size)
  } catch (error) {
    console.error(
      `The shops in ${values.data}/ cannot be opened. Delete that folder to start afresh.`,
    )
    // Thrown again so that the start stops here and the real cause still shows beneath the advice.
    throw error
  }
}

const shops = openOrExplain()

/**
 * Returning never keeps the result of the catch below typed as a started server, so its address
 * can be read without a check.
 */
function explainBusyPort(error: NodeJS.ErrnoException): never {
  if (error.code !== 'EADDRINUSE') throw error
  console.error(`Port ${values.port} is in use. Name another one: npm start -- --port 8200`)
  process.exit(1)
}

const options = { shops, port: Number(values.port), live: values.live }
const { address } = await startServer(options).catch(explainBusyPort)

const { owner, salesperson, keeper, retailer, dispatcher } = ACCOUNTS
console.log(`
  Corvio is at ${address}

  Owner          ${owner.userName}  password ${owner.password}
  Salesperson    ${salesperson.userName}  password ${salesperson.password}  (few rights)
  Stock keeper   ${keeper.userName}  password ${keeper.password}  (counts, may not commit)
  Retail shop    ${retailer.userName}  password ${retailer.password}  (checkout, scan-to-pay)
  Warehouse shop ${dispatcher.userName}  password ${dispatcher.password}  (store-in, store-out, picking)
  Demonstration  one tap on the first screen
  Your own shop  register with any mobile number

  The back end is a stand-in for trying the app out. It listens to this machine only
  and keeps its shops in ${values.data}/; delete that folder to start afresh.
  Text messages, and whatever else would leave the shop, are at ${address}${OUTSIDE_PATH}
`)
