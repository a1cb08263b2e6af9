import { h, render } from 'vue'
import { onBackButton, Priority } from '@/foundation/platform'
import FullPicture, { type Ending } from './FullPicture.vue'

/**
 * Shows a picture over everything for five seconds. It is no dialog: those end when a sign-in
 * begins, and the start picture is there to cover just that.
 */
export function showFullPicture(props: { url: string; label: string; isLink?: boolean }) {
  const layer = document.body.appendChild(document.createElement('div'))
  return new Promise<Ending>((resolve) => {
    const releaseBackButton = onBackButton(Priority.dialog, () => onEnd('close'))
    function onEnd(how: Ending) {
      releaseBackButton()
      render(null, layer)
      layer.remove()
      resolve(how)
    }
    render(h(FullPicture, { ...props, onEnd }), layer)
  })
}
