/*
 * Answers for door counters and cameras without any hardware. Visitor numbers are worked out from
 * the device's text and the hour, so nothing is stored and repeated questions agree. The counter
 * handlers set those numbers against real sales from the books, and the camera handlers keep a
 * small table of devices. The area at the end holds the tables, their first rows and the endpoints
 * that tie it together.
 */
import { sumLines } from '../books/lineReport'
import { qrCode } from '../files/qrCode'
import { toPng } from '../files/raster'
import { type Area, type Call, endpoint, openEndpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { momentOf, readTime, wallClock } from '../frame/days'
import { ok, paging, refuse } from '../frame/replies'

const HOUR = 3_600_000
const DAY = 24 * HOUR
const HOURS = Array.from({ length: 24 }, (_, hour) => hour)
const DAYS = Array.from({ length: 7 }, (_, day) => day)

/** How busy each hour of a shop's day is. */
const CURVE = [0, 0, 0, 0, 0, 0, 1, 4, 9, 12, 14, 11, 8, 7, 9, 12, 14, 16, 13, 9, 5, 2, 0, 0]

/** What a device at the door has counted in the hour that begins then: always the same. */
function visitorsAt(device: string, begin: number): number {
  // An hour that has not begun has no visitors, so callers may ask for a whole day or week that is
  // still running. The hour under way counts in full at once.
  if (begin > Date.now()) return 0
  // Mixes the characters of the device with the number of the hour, so that two devices, or two
  // days, seldom look alike.
  const seed = [...device].reduce((sum, sign) => sum + sign.charCodeAt(0), Math.floor(begin / HOUR))
  const busy = CURVE[wallClock(begin).hour()] ?? 0
  // Scales the curve by a factor from 0.6 to about 1.39. A seed of 3 gives 23757, of which 57 is
  // kept: 0.6 + 57 / 125 = 1.056, and a busy hour of 14 becomes 15. Hours at 0 on the curve stay
  // 0.
  return Math.round(busy * (0.6 + ((seed * 7919) % 100) / 125))
}

function visitorsIn(device: string, begin: number, hours: number): number {
  let sum = 0
  for (let hour = 0; hour < hours; hour++) sum += visitorsAt(device, begin + hour * HOUR)
  return sum
}

const dayBegin = (time = Date.now()) => momentOf(wallClock(time).startOf('day'))

/**
 * Sales are not tied to a device: with several counters, each is compared with the same sales,
 * those that this user may count.
 */
const salesIn = ({ db, user }: Call, begin: number, end: number) =>
  sumLines(
    db,
    { kinds: ['sale', 'saleReturn'], counts: 'out', user, filters: { begin, end } },
    'trueAmount',
    'orderCount',
  )

/**
 * Serves for money and for orders alike. 5 orders from 80 visitors give 0.06, a share and not a
 * percentage.
 */
const perVisitor = (figure: number, visitors: number) =>
  visitors ? Math.round((figure / visitors) * 100) / 100 : 0

interface Counter {
  id: number
  imei: string
  shopName: string
}

const counterOf = ({ db, input }: Call): Counter =>
  db.get<Counter>(
    'SELECT * FROM passengerCounters WHERE id = ?',
    input.requiredNumber('counterId'),
  ) ?? refuse('设备不存在')

function flow(call: Call) {
  const { imei } = counterOf(call)
  const today = dayBegin()
  // Today is one of the days, so 7 begins six days ago. The hours still to come today are asked
  // for too and add nothing.
  const count = (days: number) => {
    const begin = today - (days - 1) * DAY
    const visitors = visitorsIn(imei, begin, days * 24)
    return [visitors, perVisitor(salesIn(call, begin, Date.now()).trueAmount, visitors)]
  }
  const [todayPassengerCount, todayPassengerUnitPrice] = count(1)
  const [last7DaysPassengerCount, last7DaysPassengerUnitPrice] = count(7)
  return ok({
    todayPassengerCount,
    todayPassengerUnitPrice,
    last7DaysPassengerCount,
    last7DaysPassengerUnitPrice,
  })
}

function byHour(call: Call) {
  const { imei } = counterOf(call)
  // Today's list stops at the hour under way, so at 10:20 it has 11 entries, while the same day
  // last week has all 24.
  const hoursOf = (day: number) =>
    HOURS.filter((hour) => day + hour * HOUR <= Date.now()).map((hour) => ({
      passengerSumCnt: visitorsAt(imei, day + hour * HOUR),
    }))
  return ok({ today: hoursOf(dayBegin()), lastWeek: hoursOf(dayBegin() - 7 * DAY) })
}

function byWeekday(call: Call) {
  const { imei } = counterOf(call)
  const today = wallClock().startOf('day')
  // `day()` is 0 on Sunday, so the shift makes Monday the first day: Sunday goes back 6 days,
  // Wednesday 2 and Monday none.
  const monday = momentOf(today.subtract((today.day() + 6) % 7, 'day'))
  // Gives seven rows even in the current week; the days to come show no visitors.
  const weekFrom = (first: number) =>
    DAYS.map((day) => {
      const begin = first + day * DAY
      const passengerSumCnt = visitorsIn(imei, begin, 24)
      const { trueAmount, orderCount } = salesIn(call, begin, begin + DAY)
      return {
        passengerSumCnt,
        guestUnitPrice: perVisitor(trueAmount, passengerSumCnt),
        passengerTransferRate: perVisitor(orderCount, passengerSumCnt),
      }
    })
  return ok({ thisWeek: weekFrom(monday), lastWeek: weekFrom(monday - 7 * DAY) })
}

const RECORDS_PER_PAGE = 10

interface Camera {
  id: number
  deviceName: string
  serialNo: string
}

const SUCCESS = 200
/**
 * Camera replies have an envelope of their own, with the outcome in `resultCode`. `refused` only
 * builds such a reply, so a handler must return it, unlike `refuse`, which ends the call by
 * itself.
 */
const done = (resultObject: unknown = null) => ({ resultCode: SUCCESS, resultObject })
const refused = (resultMessage: string) => ({ resultCode: 500, resultMessage, resultObject: null })

const camerasOf = (db: Database) =>
  db.all<Camera>('SELECT id, deviceName, serialNo FROM cameras ORDER BY id')

/**
 * Packs the network's name and password as JSON into a QR code, draws it on white, and sends the
 * PNG as base64 text within the camera envelope.
 */
async function wifiCode({ input }: Call) {
  const access = { ssid: input.text('ssid'), password: input.text('ssPassword') }
  const { path, size } = qrCode(JSON.stringify(access), 1)
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${size} ${size}">
    <rect width="${size}" height="${size}" fill="#fff"/><path d="${path}"/></svg>`
  const picture = Buffer.from(await toPng(drawing, 360))
  return Response.json(done(picture.toString('base64')))
}

const COUNTERS = '/admin/inner/passengercounter'
const CAMERAS = '/ths/zel/vms'
const RIGHT = 'businessDetailReportView'

/** Counters at the door, and cameras. Formulas take the place of whoever walks in. */
export const devicesArea: Area = {
  schema: `
    CREATE TABLE passengerCounters (
      id INTEGER PRIMARY KEY AUTOINCREMENT, imei TEXT NOT NULL UNIQUE, shopName TEXT NOT NULL);
    CREATE TABLE cameras (
      id INTEGER PRIMARY KEY AUTOINCREMENT, serialNo TEXT NOT NULL UNIQUE, deviceName TEXT NOT NULL);`,
  seed(db) {
    db.insert('passengerCounters', { imei: '860000000000017', shopName: '总店' })
    db.insert('cameras', { serialNo: '203000117', deviceName: '总店门口' })
  },
  endpoints: [
    endpoint(`${COUNTERS}/passengerCounterListJSON.ac`, RIGHT, ({ db }) =>
      db.all('SELECT * FROM passengerCounters ORDER BY id'),
    ),
    endpoint(`${COUNTERS}/getPassengerFlowInfo.ac`, RIGHT, flow),
    endpoint(`${COUNTERS}/passengerCountByHour.ac`, RIGHT, byHour),
    endpoint(`${COUNTERS}/passengerCountFromLastWeekByDay.ac`, RIGHT, byWeekday),
    endpoint(`${COUNTERS}/passengerCounterSaveOrUpdate.ac`, RIGHT, ({ db, input }) => {
      const record = {
        imei: input.text('imei') || refuse('请输入设备编号'),
        shopName: input.text('shopName') || refuse('请输入店铺名称'),
      }
      const id = input.number('id')
      // `IS NOT` also works when no id is sent: compared with NULL it holds for every row, so a
      // new device is checked against all. With an id, the record being saved does not count as
      // its own duplicate.
      const sql = 'SELECT id FROM passengerCounters WHERE imei = ? AND id IS NOT ?'
      if (db.value(sql, record.imei, id)) refuse('该设备已被添加')
      // An update would not tell that its row is gone, so this is asked first.
      if (id && !db.value('SELECT 1 FROM passengerCounters WHERE id = ?', id))
        refuse('设备不存在或已被删除')
      if (id) db.update('passengerCounters', id, record)
      else db.insert('passengerCounters', record)
      return ok(undefined, '保存成功')
    }),
    endpoint(`${COUNTERS}/passengerCounterDelete.ac`, RIGHT, ({ db, input }) => {
      db.run('DELETE FROM passengerCounters WHERE id = ?', input.requiredNumber('id'))
      return ok(undefined, '删除成功')
    }),

    // It knows no session, and says `null` where there are no more.
    openEndpoint('/passengerstatistics/getPassengerStatisticsDataByMi.ac', ({ input }) => {
      const imei = input.text('imei')
      const begin = readTime(input, 'startTime') ?? dayBegin()
      // Runs from the last hour of the day back to the first. Empty hours are dropped before the
      // page is cut, so pages hold only hours with visitors.
      const counted = HOURS.map((hour) => ({
        createTime: begin + (23 - hour) * HOUR,
        passengerCnt: visitorsAt(imei, begin + (23 - hour) * HOUR),
      })).filter(({ passengerCnt }) => passengerCnt > 0)
      const { offset, size } = paging(input.number('page'), RECORDS_PER_PAGE)
      const records = counted.slice(offset, offset + size)
      return records.length > 0 ? records : Response.json(null)
    }),

    endpoint(`${CAMERAS}/getDeviceList.ac`, RIGHT, ({ db }) => done(camerasOf(db))),
    endpoint(`${CAMERAS}/getChannelList.ac`, RIGHT, ({ db }) =>
      done({
        data: camerasOf(db).map(({ serialNo, deviceName }) => ({
          deviceSerial: serialNo,
          channelName: deviceName,
        })),
      }),
    ),
    endpoint(`${CAMERAS}/addDevice.ac`, RIGHT, ({ db, input }) => {
      const serialNo = input.text('serialNo')
      if (!/^\d{9}$/.test(serialNo) || !/^[A-Z]{6}$/.test(input.text('validateCode')))
        return refused('序列号或验证码不正确')
      // The column is unique, so asking first gives a readable answer in place of a database
      // error.
      if (db.value('SELECT 1 FROM cameras WHERE serialNo = ?', serialNo))
        return refused('该设备已被绑定')
      db.insert('cameras', { serialNo, deviceName: input.text('deviceName') })
      return done()
    }),
    endpoint(`${CAMERAS}/updateDevice.ac`, RIGHT, ({ db, input }) => {
      const sql = 'UPDATE cameras SET deviceName = ? WHERE serialNo = ?'
      db.run(sql, input.text('deviceName'), input.text('serialNo'))
      return done()
    }),
    endpoint(`${CAMERAS}/deleteDevice.ac`, RIGHT, ({ db, input }) => {
      // Both the id and the serial number must fit the same camera, otherwise no row is deleted;
      // the reply is the same either way.
      const sql = 'DELETE FROM cameras WHERE id = ? AND serialNo = ?'
      db.run(sql, input.number('id'), input.text('serialNo'))
      return done()
    }),
    endpoint(`${CAMERAS}/getQrCode.ac`, RIGHT, wifiCode),
    endpoint(`${CAMERAS}/getVmsInfo.ac`, RIGHT, () =>
      done({ appKey: 'trial-key', accessToken: 'trial-token' }),
    ),
    // A player sends no session. One of the sample videos stands for the shop.
    openEndpoint(`${CAMERAS}/videoLive.ac`, ({ db }) => {
      // The player is redirected to the first video by id, and refused when there is none.
      const url = db.value<string>('SELECT url FROM videos ORDER BY id LIMIT 1')
      return url
        ? new Response(null, { status: 302, headers: { Location: url } })
        : refuse('没有画面')
    }),
    endpoint(`${CAMERAS}/hourly.ac`, RIGHT, ({ input }) => {
      const begin = dayBegin(readTime(input, 'date'))
      const serialNo = input.text('serialNo')
      // Gives 24 entries for any date, with 0 for hours to come, whereas `byHour` leaves those
      // out.
      const data = HOURS.map((index) => ({
        index,
        passengerSumCnt: visitorsAt(serialNo, begin + index * HOUR),
      }))
      return done({ data })
    }),
    endpoint('/admin/inner/sale/getHourlyWholesaleOrders.ac', RIGHT, (call) => {
      // `index` counts hours from this moment, so it equals the hour of the clock only when the
      // period begins at midnight. Each of the 24 entries is a query of its own.
      const begin = readTime(call.input, 'createTimeBegin') ?? dayBegin()
      return ok(
        HOURS.map((index) => ({
          index,
          ordersSum: salesIn(call, begin + index * HOUR, begin + (index + 1) * HOUR).trueAmount,
        })),
      )
    }),
  ],
}
