import type { WithGaps } from '@/foundation/widgets'

export const LOOKS = {
  friend: { text: '微信好友', icon: 'wechat' },
  Timeline: { text: '朋友圈', icon: 'wechat-moments' },
  qq: { text: 'QQ好友', icon: 'qq' },
  qz: { text: 'QQ空间', icon: 'star' },
  other: { text: '更多', icon: 'ellipsis' },
}

/** Where a share goes. "other" is the phone's own share sheet. */
export type Target = keyof typeof LOOKS

/** One tile of a share sheet. It runs once the sheet has closed. */
export interface Way {
  text: string
  icon: string
  run(): unknown
}

export interface WayGroup<Tile extends Way = Way> {
  title: string
  note?: string
  ways: WithGaps<Tile>
  /** A link beside the title. */
  aside?: Omit<Way, 'icon'>
}

export const waysTo = <To extends Target>(targets: readonly To[], run: (target: To) => unknown) =>
  targets.map((target): Way => ({ ...LOOKS[target], run: () => run(target) }))
