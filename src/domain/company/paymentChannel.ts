import type { Envelope } from '@/foundation/core/http'
import { showChoice } from '@/foundation/platform'
import { aForAccResource } from '@/foundation/session/functionTaps'

/**
 * An account or a warehouse that the micro-shop's payments name is refused with a code of its own.
 * Answers whether that was the reason.
 */
export async function tellOfPaymentChannel(
  { statusCode, content }: Envelope<unknown>,
  codeOfRefusal: number,
): Promise<boolean> {
  if (statusCode !== codeOfRefusal || !content) return false
  const message = content.replace('网店-店铺设置-支付渠道', '我的Brindle-支付设置')
  if ((await showChoice(message, ['前往修改', '取消'], { main: 1 })) === 1) {
    await aForAccResource('payConfig', 'eventmenu.brdPaymentSet')
  }
  return true
}
