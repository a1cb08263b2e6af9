/*
 * Holds the state behind the editing of one order type's QR codes. The stored setting is loaded
 * into one reactive object, which the switches, the scanner and the length limit then change in
 * place by index or by text. Saving works on a copy without empty codes: long links are shortened
 * first, a picture is made from the shortened texts, both are stored, and then the screen closes.
 * The unsaved-changes guard watches the same reactive object, so it has to be told after loading
 * and after saving what counts as saved.
 */
import { computed, nextTick, reactive } from 'vue'
import { scanCode } from '@/foundation/services'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  showAlert,
  showConfirm,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import { useUnsavedGuard } from '@/foundation/widgets'
import { shortenLink } from '../api'
import { ORDER_CODE } from '../layout/qrCodes'
import {
  addAlbumCode,
  addOrderCode,
  emptySetting,
  insertCode,
  LONGEST_CODE,
  MOST_CODES,
  needsShortLink,
  removeCode,
  withoutEmptyCodes,
} from '../settings/qrCodeRules'
import {
  companyLinks,
  hasOrderCode,
  readQrCodeSetting,
  saveQrCodeSetting,
} from '../settings/qrCodeStore'
import { makeQrPicture } from './qrPicture'

const TIPS = {
  order: {
    title: '提示',
    text: '销售单、销售退货单支持打印对应单据的电子小票（系统自动生成），客户扫码在线查看单据内容，可以查看物流情况，引流到Brindle微商城，促进线上交易、客户留存。\n\n请注意，为了保护数据安全，客户登录手机号来关联店铺客户并查看单据，请确保对应客户有相应的手机号',
    document: 'HELP_PRINT_QRCODE_IN_BILL',
  },
  album: {
    title: '商品相册',
    text: '商品相册可以快速向您客户展示商品。您的客户扫码进入商品相册，可以批量下载商品图片（需绑定Tavrel账户）、加入购物车、分享店铺等。',
    document: 'HELP_GOODS_ALBUM',
  },
}

async function explain(code: keyof typeof TIPS) {
  const { title, text, document } = TIPS[code]
  const wantsMore = await showConfirm(text, { title, buttons: ['取消', '了解更多'] })
  if (wantsMore) await openHelpDocument(document)
}

export function useQrCodeSetting() {
  const screen = useScreen<'eventmenu.qrCodeSetting'>()
  // The order type comes from the screen's parameters and is fixed for the life of the screen;
  // reading and saving use the same one.
  const orderType = screen.params.typeId
  const { album } = companyLinks()
  const setting = reactive(emptySetting())
  const { markSaved } = useUnsavedGuard(() => setting)

  const loaded = useLoad(async () => {
    // The loaded values are copied into the existing object. The guard, the switches and the
    // caller all hold that object, so putting another in its place would leave them with the empty
    // one.
    Object.assign(setting, withoutEmptyCodes(await readQrCodeSetting(orderType)))
    markSaved()
    return true
  })

  // Keyed by the text of the code itself. Besides giving names, the keys exempt these codes from
  // shortening, because `switchOf` finds them by their exact text.
  const readyMadeNames = new Map([
    [ORDER_CODE, '电子小票'],
    [album, '商品相册'],
  ])
  const hasRoom = computed(() => setting.text.length < MOST_CODES)

  /** A ready-made code is switched on when it is among the codes. */
  const switchOf = (text: string, add: () => void) =>
    computed({
      // Nothing is stored for the switch itself, so removing the code from the list, or typing
      // over it, turns the switch off as well.
      get: () => setting.text.includes(text),
      set(isOn) {
        if (!isOn) removeCode(setting, setting.text.indexOf(text))
        else if (hasRoom.value) add()
        else void showAlert('无法开启，最多只能设置3个二维码，请删减后再开启')
      },
    })

  async function limitLength(index: number, typed?: string | null) {
    const text = typed ?? ''
    // The text is stored even when it is too long, and `null` from a cleared field becomes an
    // empty text.
    setting.text[index] = text
    if (text.length <= LONGEST_CODE) return
    toastShow('最大字符限制为78，超出的话二维码无法承载！')
    // The field has to hold the long text first, or it would not notice the cut.
    await nextTick()
    setting.text[index] = text.slice(0, LONGEST_CODE)
  }

  async function scan(index: number) {
    // A scan without a result leaves the code at `index` as it was.
    const text = await scanCode()
    if (text) setting.text[index] = text
  }

  /** A link that cannot be shortened is kept as it is. */
  async function longQrLinkToShortLink(links: string[]): Promise<string[]> {
    const keptParts = ServerConfig.commonConfig.longQrLinkList ?? []
    const results: string[] = []
    for (const link of links) {
      const isLong = !readyMadeNames.has(link) && needsShortLink(link, keptParts)
      // Links are handled one after another and each gives exactly one result, so positions stay
      // the same. `save` relies on this when it compares the texts by index. A rejected request
      // becomes `undefined`, and `|| link` then puts the original back.
      results.push((isLong && (await shortenLink(link).catch(() => undefined))) || link)
    }
    return results
  }

  const { saving, run } = useSave()
  const save = () =>
    run(async () => {
      // The snapshot is a text because `setting` is live and may change during the awaits below. A
      // reference to the object would only be compared with itself.
      const entered = JSON.stringify(setting)
      const edited = withoutEmptyCodes(setting)
      // Only an enabled setting needs a code; a disabled one may be saved empty.
      if (edited.enable && edited.text.length === 0) {
        return toastHint('请先添加二维码，或关闭“打印二维码”')
      }
      const text = await longQrLinkToShortLink(edited.text)
      // The picture has to be made after shortening, or it would show other links than the ones
      // stored. `makeQrPicture` gives `null` when it cannot make one, and the save goes on without
      // it.
      const imgUrl = await makeQrPicture({ ...edited, text })
      await saveQrCodeSetting(orderType, { ...edited, text, imgUrl })
      // What was typed meanwhile is not saved yet, so she is asked before the screen closes over it.
      if (JSON.stringify(setting) === entered) markSaved()
      // Any difference from the edited texts means that at least one link was shortened, which
      // calls for the longer message.
      toastShow(
        text.every((link, index) => link === edited.text[index])
          ? '保存成功！'
          : '您设置的二维码链接过长，已为您使用跳转短链接，设置完成后请打印扫码验证！',
      )
      await screen.back()
    })

  return {
    loaded,
    setting,
    readyMadeNames,
    hasRoom,
    offersOrderCode: hasOrderCode(orderType),
    isOrderCodeOn: switchOf(ORDER_CODE, () => addOrderCode(setting)),
    isAlbumCodeOn: switchOf(album, () => addAlbumCode(setting, album)),
    saving,
    addCode: () => insertCode(setting, setting.text.length, ''),
    removeQRCode: (index: number) => removeCode(setting, index),
    limitLength,
    scan,
    explain,
    save,
  }
}
