export * from './analytics'
export * from './errorReport'
export * from './stepLog'
export * from './usageLog'
