export * from './analytics'
export * from './errorReport'
export * from './usageLog'
