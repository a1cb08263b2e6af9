/*
 * Serves the shop's type and industry, the lists to choose from, and the pictures and default
 * settings that go with them. The choice is a single row of ids, which readCertificate turns into
 * names through the lists. furnish inserts that row when a shop is founded, and saving only
 * updates it, so without the row a save would change nothing.
 */
import type { IndustryLists } from '@/features/settings/rules/industryChoice'
import type { MerchantCertificate } from '@/foundation/session/types'
import { SVG } from '../../files/raster'
import { type Area, endpoint, openEndpoint, requireRight } from '../../frame/area'
import type { Database } from '../../frame/database'
import { dmsDocument } from '../../frame/published'
import { ok, refuse } from '../../frame/replies'
import { renderHelpPage } from '../../session/helpPages'
import { ATTRIBUTES, INDUSTRIES, INDUSTRY_DEFAULTS, OTHER_INDUSTRY } from './industries'

const BASE = '/crmf/zel/merchantCertificate'
const INVENTORY_APP_PAGE = '/site/norAppHtml/m/home/register.html'
/**
 * Only id and name are copied, so colours and outlines stay out of the replies. 其他 comes last.
 */
const LISTED = [...INDUSTRIES.map(({ id, name }) => ({ id, name })), OTHER_INDUSTRY]

function readCertificate(db: Database): MerchantCertificate | undefined {
  type Row = { industryAttributeId: number; industryId: number; customizeIndustry: string | null }
  const row = db.get<Row>('SELECT * FROM merchantCertificate')
  // Without a row the result is undefined. A null customizeIndustry becomes undefined, which JSON
  // leaves out, and an id missing from the lists gives an empty name.
  return (
    row && {
      ...row,
      customizeIndustry: row.customizeIndustry ?? undefined,
      industryAttribute:
        ATTRIBUTES.find(({ id }) => id === row.industryAttributeId)?.attribute ?? '',
      industry: LISTED.find(({ id }) => id === row.industryId)?.name ?? '',
    }
  )
}

/**
 * Both the picture list and the routes use this, so links and routes agree: id 12 gives
 * /cdn/industries/12.svg.
 */
const picturePath = (id: number) => `/cdn/industries/${id}.svg`

function draw({ color, outline }: (typeof INDUSTRIES)[number]): Response {
  // The view box adds a margin of 2 around the square of 24, so strokes at the edge are not cut
  // off. Appending 22 to a colour sets its opacity: #e07b3922 fills with about 13 percent. Drawn
  // as a file of its own, the picture needs the xmlns.
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-2 -2 28 28">
    <path d="${outline}" fill="${color}22" stroke="${color}" stroke-width="1.4" stroke-linejoin="round" stroke-linecap="round"/></svg>`
  return new Response(drawing, { headers: { 'Content-Type': SVG } })
}

/**
 * Builds an open route to a page with a title and an introduction but no sections.
 */
const plainPage = (path: string, title: string, introduction: string) =>
  openEndpoint(path, () => renderHelpPage({ title, introduction, sections: {} }))

export const industryArea: Area = {
  schema: `
    -- One row.
    CREATE TABLE merchantCertificate (
      industryAttributeId INTEGER NOT NULL,
      industryId INTEGER NOT NULL,
      customizeIndustry TEXT
    );`,
  // void discards the result of the insert, so the callback returns nothing.
  furnish: (db, { certificate }) => void db.insert('merchantCertificate', certificate),
  endpoints: [
    endpoint(`${BASE}/getCertificateJSON.ac`, ({ db }) => ok({ merchantVO: readCertificate(db) })),

    openEndpoint(`${BASE}/getCommonIndustry.ac`, () =>
      ok<IndustryLists>({ industryAttribute: ATTRIBUTES, industry: LISTED }),
    ),

    endpoint(`${BASE}/getIndustry.ac`, ({ db }) => {
      const name = readCertificate(db)?.customizeIndustry
      // The shop's own industry name is sent under the id of 其他, beside the fixed lists. Without
      // such a name the field is undefined.
      const customizeIndustry = name ? { id: OTHER_INDUSTRY.id, name } : undefined
      return ok<IndustryLists>({
        industryAttribute: ATTRIBUTES,
        industry: LISTED,
        customizeIndustry,
      })
    }),

    endpoint(`${BASE}/saveOrUpdateIndustryInfo.ac`, ({ db, input, user }) => {
      // Either right is enough: whoever has 'companyConfig' passes, and anyone else needs
      // 'systemConfigEdit'.
      if (!user.can('companyConfig')) requireRight(user, 'systemConfigEdit')
      const attribute =
        ATTRIBUTES.find(({ id }) => id === input.number('industryAttributeId')) ??
        refuse('店铺类型不存在')
      // Both ids are looked up before the update, so an unknown one is refused and the row stays
      // as it was.
      const industry =
        LISTED.find(({ id }) => id === input.number('industryId')) ?? refuse('行业不存在')
      // No WHERE is needed, because the table holds one row.
      const sql =
        'UPDATE merchantCertificate SET industryAttributeId = ?, industryId = ?, customizeIndustry = ?'
      // An empty name is stored as null, which clears an earlier one.
      db.run(sql, attribute.id, industry.id, input.text('customizeIndustry') || null)
      return ok({ industryAttributeId: attribute.id })
    }),

    plainPage(
      `${BASE}/getCertificatePage.ac`,
      '商户实名认证',
      '正式服务在这里填写营业执照和经营者信息。试用环境不需要认证。',
    ),
    openEndpoint('/cdn/res/business/download/jxc/versions.json', ({ origin }) => [
      { apkPath: origin + INVENTORY_APP_PAGE },
    ]),
    plainPage(
      INVENTORY_APP_PAGE,
      'Tavrel进销存',
      '正式服务在这里注册 Tavrel进销存。试用环境不提供注册。',
    ),

    ...dmsDocument('customerInit', INDUSTRY_DEFAULTS),
    ...dmsDocument('industryPictures', (origin) => ({
      imgList: INDUSTRIES.map(({ id, name }) => ({ name, imgUrl: origin + picturePath(id) })),
    })),
    ...INDUSTRIES.map((industry) => openEndpoint(picturePath(industry.id), () => draw(industry))),
  ],
}
