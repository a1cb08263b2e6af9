/*
 * Serves fixed information pages and a few pictures as open endpoints. Each row of `PAGES` becomes
 * one endpoint that renders its title and introduction without further sections, so a new page
 * needs only a new row. The picture paths hold no image themselves: they redirect to artwork made
 * from a short text, resolved against the origin of the request.
 */
import { openEndpoint } from '../../frame/area'
import { renderHelpPage } from '../../session/helpPages'
import { artwork } from '../../session/maker/artwork'

/**
 * Shared start of the two privacy paths below; changing it moves both pages away from the
 * addresses that the screens link to.
 */
const PRIVACY = '/cdn/res/business/download/zel/privacyPolicy'

// prettier-ignore
const PAGES: [path: string, title: string, introduction: string][] = [
  ['/site/service/chat.html', 'Tavrel在线客服', '试用环境没有在线客服。请在“设置与帮助”的“意见反馈”里留言，回复会出现在“我的反馈”中。'],
  ['/site/index.html', 'Tavrel', '让每一位员工都高效快乐地工作着！'],
  [`${PRIVACY}/thirdParty.html`, '已收集个人信息清单', '已收集的个人信息：帐号、姓名、手机号和邮箱，用于登录和联系您；设备型号和出错记录，用于排查故障。'],
  [`${PRIVACY}/personal.html`, '第三方个人信息共享清单', '与第三方共享的信息：设备标识，用于消息推送和使用统计；手机号，用于一键登录和发送验证码。'],
  ['/document/m/help/zel/help-detail-1802.html', '我的二维码', '在微信里保存您的二维码名片，再点“设置二维码”，把它上传到您的员工资料中。'],
  ['/cvo/m/versionUpdate.html', '版本记录', '试用环境没有更早的版本。'],
  ['/cdn/tools/testSpeed.html', '测速', '试用环境就在本机，无需测速。'],
]

/** On the WeChat cards of activities. */
const CARD_PICTURES = { flashShareWxBg: '限时秒杀', discountShareWxBg: '限时折扣' }

/** The maker's plain pages that the account screens link to, and the logo of shared links. */
export const servicePages = [
  ...PAGES.map(([path, title, introduction]) =>
    openEndpoint(path, () => renderHelpPage({ title, introduction, sections: {} })),
  ),
  ...Object.entries(CARD_PICTURES).map(([file, text]) =>
    openEndpoint(`/site/m/img/activity/${file}.png`, ({ origin }) =>
      Response.redirect(new URL(artwork(origin, 'float', text), origin)),
    ),
  ),
  openEndpoint('/site/m/img/share/logoShare.png', ({ origin }) =>
    Response.redirect(new URL(artwork(origin, 'float', 'Tavrel'), origin)),
  ),
]
