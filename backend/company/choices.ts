import { askedScope, within } from '../books/scope'
import { type Call, endpoint } from '../frame/area'

const staffOptions = ({ db }: Call, condition = '1') => ({
  optionList: db.all(`SELECT id AS val, name AS text FROM staff WHERE ${condition} ORDER BY id`),
})

/** The staff and warehouses that editors and filters choose from. */
export const choiceEndpoints = [
  endpoint('/admin/pubuser/userSelectJSON.ac', (call) => ({
    ...staffOptions(call, call.input.flag('status') ? 'isEnabled' : undefined),
    ...(call.input.text('page') && { currentPage: 1, totalPage: 1 }),
  })),
  endpoint('/admin/pubuser/userSelectJSONFilterComStore.ac', (call) => {
    const { view, edit } = call.user.scope
    // A search may name one who has left.
    return call.input.flag('isSearchParam')
      ? staffOptions(call, within(view, 'homeStoreId'))
      : staffOptions(call, `isEnabled AND ${within(edit, 'homeStoreId')}`)
  }),

  // Those of the user's shops include the disabled ones, which filters offer and editors leave out.
  endpoint('/admin/inner/storehouse/allStorehouseJSON.ac', (call) => {
    const { db, input, user } = call
    const onlyStore = input.flag('filterStorehouse') ? user.scope.stock : askedScope(call)
    const sql = `
      SELECT id, id AS val, name, name AS text, storeId, CAST(status AS TEXT) AS status
      FROM storehouses WHERE (storehouses.status = 1 OR ?) AND ${within(onlyStore)}
      ORDER BY showOrder, id`
    return db.all(sql, input.flag('showDisable') || input.flag('filterComStore'))
  }),
]
