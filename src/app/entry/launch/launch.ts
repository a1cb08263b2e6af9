import { AppContext } from '@/foundation/core/appContext'
import { getDmsDocument } from '@/foundation/core/commonDataInterface'
import { isRequestFailure } from '@/foundation/core/http'
import { settleEarlierRuns } from '@/foundation/platform'
import { onAfterLogin } from '@/foundation/session/afterLogin'
import { startPicture } from '@/foundation/session/storageService'

/** Only its failure counts: registration then asks for a reload before it needs the captcha. */
function checkNetwork(): void {
  getDmsDocument('iosScanMethod').catch((error: unknown) => {
    if (isRequestFailure(error)) AppContext.isNetworkOK = false
  })
}

/** The app works without these, so a failure to load them is passed over. */
const ignore = () => undefined

/** Puts the company's start picture, or else the maker's advertisement, around the way to the first screen. */
export async function launch(toFirstScreen: () => Promise<unknown>): Promise<void> {
  const picture = startPicture.value
  if (picture)
    void import('./startPage').then(({ openStartPage }) => openStartPage(picture), ignore)

  let mayCover = !picture
  onAfterLogin(() => {
    const isWelcome = mayCover
    mayCover = false
    void import('./afterSignIn').then(({ afterSignIn }) => afterSignIn(isWelcome), ignore)
  })

  onAfterLogin(settleEarlierRuns)

  await toFirstScreen()
  if (AppContext.isSignedIn) return
  mayCover = false
  checkNetwork()
}
