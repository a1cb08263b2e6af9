/*
 * Builds the entries of the about screen, of which only `tel` is certain to exist. Configured
 * entries come last, so a configured `tel` replaces the maker's.
 */
import { maker } from '@/foundation/core/maker'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { AboutEntry } from './types'

const { servicePhone } = maker
/**
 * The link keeps digits only: "400-123" becomes "tel:400123".
 */
const tel = { key: '客服电话', name: servicePhone, value: `tel:${servicePhone.replace(/\D/g, '')}` }

export const aboutConfig = (): Record<string, AboutEntry> & { tel: AboutEntry } => ({
  tel,
  ...ServerConfig.commonConfig.aboutConfig,
})
