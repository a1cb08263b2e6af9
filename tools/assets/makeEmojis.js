// Takes the chat's emojis out of the picture package. What it writes is kept in the repository.
import { mkdirSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'

/**
 * `createRequire` gives an ES module a `require`, which can read JSON straight from a package.
 */
const { icons, width } = createRequire(import.meta.url)(
  '@iconify-json/fluent-emoji-flat/icons.json',
)

// prettier-ignore
const EMOJIS = {
  微笑: 'slightly-smiling-face', 呲牙: 'beaming-face-with-smiling-eyes', 憨笑: 'grinning-squinting-face',
  偷笑: 'face-with-hand-over-mouth', 可爱: 'smiling-face-with-smiling-eyes', 色: 'smiling-face-with-heart-eyes',
  得意: 'smiling-face-with-sunglasses', 调皮: 'winking-face-with-tongue', 害羞: 'flushed-face',
  惊讶: 'astonished-face', 疑问: 'thinking-face', 流汗: 'downcast-face-with-sweat', 难过: 'frowning-face',
  流泪: 'crying-face', 大哭: 'loudly-crying-face', 发怒: 'pouting-face', 睡: 'sleeping-face',
  再见: 'waving-hand', 强: 'thumbs-up', 弱: 'thumbs-down', 握手: 'handshake', 胜利: 'victory-hand',
  OK: 'ok-hand', 鼓掌: 'clapping-hands', 合十: 'folded-hands', 爱心: 'red-heart', 玫瑰: 'rose',
  礼物: 'wrapped-gift', 红包: 'red-envelope', 庆祝: 'party-popper',
}

/**
 * Serves twice: under `public/` as the folder to write to, and in the JSON beside the file names.
 */
const emojiUrl = 'lib/tim/emoji/'
mkdirSync(`public/${emojiUrl}`, { recursive: true })

const emojiMap = {}
for (const [name, icon] of Object.entries(EMOJIS)) {
  // The package holds the inner markup of an icon, so the `svg` element is added here, with
  // `width` for both sides of the square. An icon name that the package lacks makes the script
  // throw at `body`.
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${width}">${icons[icon].body}</svg>`
  writeFileSync(`public/${emojiUrl}${icon}.svg`, drawing)
  // The brackets are part of the key: `[微笑]` leads to `slightly-smiling-face.svg`.
  emojiMap[`[${name}]`] = `${icon}.svg`
}
writeFileSync(
  'src/foundation/services/chat/emojiMap.json',
  `${JSON.stringify({ emojiUrl, emojiMap, emojiName: Object.keys(emojiMap) }, null, 2)}\n`,
)
