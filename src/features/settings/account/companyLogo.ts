/*
 * The company's logo, or the app's own where it is missing or empty.
 */
import { AppContext } from '@/foundation/core/appContext'
import appLogo from '@/foundation/services/pictures/logo.svg'

export const companyLogo = (): string => AppContext.mainCompany?.logo || appLogo
