import { reactive } from 'vue'
import { diraServices, ifAccepted, withQuery, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { useLoad } from '@/foundation/platform'
import { sentPicture } from '../pictures/addresses'

const PATH = '/captchaImage.ac'

/** Where the picture does not come as text, the address itself shows one. */
async function getValidateCodeImgUrl(): Promise<string> {
  const random = Date.now()
  const reply = await diraServices
    .get<Envelope<string | null>>(PATH, { params: { type: 'base64', random }, ignoreError: true })
    .catch(() => undefined)
  const picture = ifAccepted(reply)
  if (!picture) return withQuery(ServerConfig.currentServer + PATH, { random })
  return sentPicture(picture)
}

/** The characters that prove a person is asking, for a `PictureCodeField`. It loads at once. */
export function usePictureCode() {
  const { data: picture, reload } = useLoad(getValidateCodeImgUrl)
  const code = reactive({
    picture,
    typed: '',
    /** Shows another picture, and leaves what was typed. */
    reload,
    /** A code is good for one try. */
    renew() {
      code.typed = ''
      return reload()
    },
  })
  return code
}

export type PictureCode = ReturnType<typeof usePictureCode>
