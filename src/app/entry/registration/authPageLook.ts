// The carrier's authorisation page is native. Colours are ARGB; pictures are the app package's.

export interface AgreementLinks {
  terms: string
  privacy: string
}

/**
 * These names go into the alert's text and into the link lists of both platforms, so a change here
 * reaches them all.
 */
const TERMS = 'Tavrel服务条款'
const PRIVACY = 'Tavrel隐私保护协议'
/**
 * Read as ARGB, this is opaque with red 33, green cb and blue cc. With the top bit set, the value
 * is a positive 4281584588 in JavaScript, beyond a signed 32-bit integer.
 */
const THEME = 0xff33cbcc
const BAR = 0xffe8faff
const BLACK = 0xff000000

/**
 * The names stand in the text with their title marks; the line break pair sets the second
 * paragraph apart.
 */
const ALERT_TEXT =
  `用户您好，我们希望通过 《${TERMS}》和 《${PRIVACY}》来帮助您了解我们为您提供的服务，及收集、处理您个人信息的相应规则，点击协议可以查看完整内容。\n\n` +
  '在您使用过程中，为向您提供特定服务或功能，我们会以弹窗形式、在征得您同意后获取特定权限和信息。拒绝授权仅会使得您无法使用其对应的特定服务或功能，但不影响您使用我们的其他服务，请您知悉。'

/** The service's names for the two agreements are crossed like this. */
const privacyAlert = ({ terms, privacy }: AgreementLinks) => ({
  title: '隐私政策',
  content: ALERT_TEXT,
  privacyAgreementText: TERMS,
  userAgreementText: PRIVACY,
  privacyAgreementLink: terms,
  userAgreementLink: privacy,
  agreementTextColor: THEME,
  navColor: THEME,
  okBtnBackgroundColor: THEME,
  okBtnText: '同意并注册',
})

/**
 * Handed over as a plain object, while iOS gets a JSON text. Each agreement is a list of name,
 * address and the word that joins it to the sentence. In `setCustomAlert` the spread comes first,
 * so that the `content` after it wins: the same text, indented by one ideographic space.
 */
export const lookOnAndroid = (links: AgreementLinks) => ({
  setNavColor: BAR,
  setNavTextColor: BLACK,
  setNumberColor: BLACK,
  setNavReturnImgPath: 'umcsdk_return_bg',
  setAuthBGImgPath: 'auth_page_background_image',
  setNumberSize: 24,
  setNumFieldOffsetY: 100,
  setSloganOffsetY: 160,
  setNavText: '一键注册',
  setLogoHidden: false,
  setLogBtnText: '本机号码一键注册',
  setLogBtnHeight: 50,
  setLogoImgPath: 'logo',
  setLogoOffsetY: 20,
  setPrivacyTextSize: 10,
  setPrivacyCheckboxInCenter: true,
  setPrivacyCheckboxSize: 16,
  setPrivacyWithBookTitleMark: true,
  setPrivacyTopOffsetY: 320,
  setPrivacyOffsetX: 30,
  setPrivacyTextWidth: 240,
  setPrivacyNavColor: THEME,
  setPrivacyNameAndUrlBeanList: [
    [TERMS, links.terms, '和'],
    [PRIVACY, links.privacy, '以及'],
  ],
  setPrivacyTextCenterGravity: true,
  setCustomAlert: { ...privacyAlert(links), content: `\u3000${ALERT_TEXT}`, okBtnTextColor: THEME },
})

/**
 * The order within the short lists matters: `navText` holds text, colour and size, and each
 * agreement in `appPrivacys` holds joining word, name with title marks, address and bare name.
 * Stringified, the colours become decimal numbers. Labels such as the button's are written out
 * here and in `lookOnAndroid`, so a new wording has to be made in both.
 */
export const lookOnIOS = (links: AgreementLinks) =>
  JSON.stringify({
    navColor: BAR,
    numberColor: BLACK,
    navReturnImg: 'close',
    authPageBackgroundImage: 'auth_page_background_image',
    numberSize: 24,
    numFieldOffsetY: 150,
    sloganOffsetY: 185,
    logBtnOffsetY: 210,
    logoImg: 'logo',
    logoWidth: 80,
    logoHeight: 80,
    navText: ['一键注册', BLACK, 18],
    logBtnText: '本机号码一键注册',
    setLogBtnHeight: 50,
    privacyTextFontSize: 14,
    privacyConstraints: [10, -50, 240, 50],
    checkViewConstraints: [-130, -58, 20, 20],
    logBtnImgs: ['loginBtn_Hig', 'loginBtn_Hig', 'loginBtn_Hig'],
    checkedImg: 'agreement_ticked',
    uncheckedImg: 'agreement_unticked',
    agreementNavReturnImage: 'close',
    agreementNavBackgroundColor: THEME,
    privacyShowBookSymbol: true,
    appPrivacys: [
      '隐私政策',
      ['和', `《${TERMS}》`, links.terms, TERMS],
      ['以及', `《${PRIVACY}》`, links.privacy, PRIVACY],
    ],
    appPrivacyColor: [0xff707281, THEME],
    customPrivacyAlertView: privacyAlert(links),
  })
