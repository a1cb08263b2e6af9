declare module '@/foundation/core/lruPersistCache' {
  interface PersistCacheValues {
    /** The sale's scan button reads printed labels, not codes. */
    isScanRecognizeCharacter: boolean
  }
}

declare module '@/foundation/core/serverConfig' {
  interface CommonConfig {
    /** The models of handheld terminals. */
    pdaDevice?: string[]
  }
}

export {}
