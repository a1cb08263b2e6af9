/*
 * Mounts the thumbnail with an address that can change and fires image errors by hand, to see
 * which of them take the picture away.
 */
import { expect, test } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import PictureThumbnail from './PictureThumbnail.vue'

test('a picture that breaks off after its row shows other goods leaves theirs alone', async () => {
  const url = ref('https://pictures.example/first.png')
  const host = document.body.appendChild(document.createElement('div'))
  const app = createApp(() => h(PictureThumbnail, { url: url.value }))
  app.mount(host)
  const picture = () => host.querySelector('img')
  const first = picture()

  url.value = 'https://pictures.example/second.png'
  await nextTick()
  // Sent to the element held from before the change, like a failure that arrives late.
  first?.dispatchEvent(new Event('error'))
  await nextTick()
  expect(picture()?.src).toContain('second.png')

  // The present picture's own error does remove it, so the check above cannot pass merely because
  // errors are ignored.
  picture()?.dispatchEvent(new Event('error'))
  await nextTick()
  expect(host.innerHTML).not.toContain('second.png')
  app.unmount()
  host.remove()
})
