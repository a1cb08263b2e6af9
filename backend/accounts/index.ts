import type { Area } from '../frame/area'
import { accountEndpoints } from './accounts'

export const accountsArea: Area = { endpoints: accountEndpoints }
