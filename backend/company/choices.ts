import { type Call, endpoint } from '../frame/area'

const staffOptions = ({ db }: Call) => ({
  optionList: db.all('SELECT id AS val, name AS text FROM staff ORDER BY id'),
})

/** The staff and warehouses that editors and filters choose from. */
export const choiceEndpoints = [
  endpoint('/admin/pubuser/userSelectJSON.ac', staffOptions),
  endpoint('/admin/pubuser/userSelectJSONFilterComStore.ac', staffOptions),

  // Those of the user's shops include the disabled ones, which filters offer and editors leave out.
  endpoint('/admin/inner/storehouse/allStorehouseJSON.ac', ({ db, input }) => {
    const sql = `
      SELECT id, id AS val, name, name AS text, storeId, CAST(status AS TEXT) AS status
      FROM storehouses WHERE storehouses.status = 1 OR ? ORDER BY showOrder, id`
    return db.all(sql, input.flag('showDisable') || input.flag('filterComStore'))
  }),
]
