export interface PageLink {
  name: string
  miniProgram: string
  /** The album has no page on the web. */
  web?: string
}

/** `brdServer` is the address of the shop's start page, usually an "index" beside the others. */
export function pageLinks(brdServer: string, cid: number): PageLink[] {
  const [beforeIndex = '', ...rest] = brdServer.split('index')
  const base = rest.length > 0 ? beforeIndex : brdServer.replace(/[^/]*$/, '')
  const link = (name: string, goPage: string, web?: string): PageLink => ({
    name,
    miniProgram: `pages/start/index?goPage=${goPage}&cid=${cid}`,
    web: web && base + web,
  })
  return [
    link('会员中心', 'user', `user?cid=${cid}`),
    link('线上订单', 'orderList', `orderList?cid=${cid}`),
    link('线下订单', 'offlineOrderList', `orderList?cid=${cid}&type=offLine`),
    link('商品云相册', 'shopPost'),
  ]
}
