/*
 * Keeps one watermark configuration as a JSON string in a single-row table and serves it in two
 * forms. One read returns the configuration as it was saved, the other turns its list of texts
 * into an image-processing query and adds the fixed resize styles. A save replaces the whole
 * configuration, and both reads parse the stored JSON afresh, so a change shows on the next
 * request.
 */
import type { WatermarkConfig } from '@/features/settings/watermark/marks'
import { type Area, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { ok } from '../../frame/replies'

const BASE = '/admin/system/watermarkConfig'

function readConfig(db: Database): WatermarkConfig {
  const json = db.value<string>('SELECT json FROM watermarkConfig')
  // Before the first save there is no row, so readers get an empty configuration instead of having
  // to handle a missing one.
  return json ? JSON.parse(json) : { watermarkApplyConfig: '', watermarkStyleConfigList: [] }
}

/** The operation for pictures that belong to no goods: the fixed texts alone. */
function fixedTextsOf({ watermarkStyleConfigList }: WatermarkConfig): string {
  // An entry without a word is dropped, since its text step would have nothing to draw. The others
  // keep their order.
  const steps = (watermarkStyleConfigList ?? []).flatMap(
    ({ watermarkWord, size, color, shadow, transparency, position }) => {
      if (!watermarkWord) return []
      // The URL alphabet has no slash or plus, and no padding is written, so the text cannot clash
      // with the slashes and commas that divide the steps: "A" becomes QQ.
      const text = Buffer.from(watermarkWord).toString('base64url')
      return `/watermark,text_${text},size_${size},color_${color},shadow_${shadow},t_${transparency},g_${position}`
    },
  )
  // Two texts give the prefix once and then both steps. With none the result is empty, not a bare
  // prefix.
  return steps.length > 0 ? `x-oss-process=image${steps.join('')}` : ''
}

const styleNameMap = {
  albummiddle: 'image/resize,w_400',
  albumxlarge: 'image/resize,w_1200',
  sharePic: 'image/resize,w_1600',
  downloadHDPic: 'image/resize,w_1600',
}

export const watermarkArea: Area = {
  schema:
    'CREATE TABLE watermarkConfig (id INTEGER PRIMARY KEY CHECK (id = 1), json TEXT NOT NULL);',
  endpoints: [
    endpoint(`${BASE}/getWatermarkConfig.ac`, ({ db }) => ok(readConfig(db))),

    endpoint(`${BASE}/getWatermarkStyle.ac`, ({ db }) => {
      const config = readConfig(db)
      return ok({
        watermarkApplyConfig: config.watermarkApplyConfig,
        watermarkStyle: fixedTextsOf(config),
        styleNameMap,
      })
    }),

    endpoint(`${BASE}/saveOrUpdateWatermarkConfig.ac`, 'systemConfigEdit', ({ db, input }) => {
      const { watermarkApplyConfig, watermarkStyleConfigList } = input.jsonWith<WatermarkConfig>(
        {
          watermarkApplyConfig: 'text',
          watermarkStyleConfigList: [
            {
              position: 'text',
              watermarkWord: 'text',
              color: 'text',
              size: 'value',
              shadow: 'value',
              transparency: 'value',
            },
          ],
        },
        'watermarkStyleConfigList',
      )
      // The CHECK allows only id 1, so a later save replaces the row where a plain INSERT would
      // fail.
      db.run(
        'INSERT OR REPLACE INTO watermarkConfig VALUES (1, ?)',
        JSON.stringify({ watermarkApplyConfig, watermarkStyleConfigList }),
      )
      return ok()
    }),
  ],
}
