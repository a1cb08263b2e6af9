import { copyText } from '.'

/** Copies a text, with a message that names what it was. */
export async function copyByClipBoard(
  text: string | number | null | undefined,
  title?: string,
): Promise<void> {
  if (!text && text !== 0) return
  const named = title ? ` "${title}" ` : ''
  await copyText(String(text), `${named}复制到粘贴板成功！`, `${named}复制到粘贴板失败！`)
}
