import { joinAreas } from '../../frame/area'
import { artworkEndpoint } from './artwork'
import { framedPages } from './framedPages'
import { slotsArea } from './slots'

/** What the maker offers the users of all shops. */
export const makerArea = joinAreas(slotsArea, { endpoints: [artworkEndpoint, ...framedPages] })
