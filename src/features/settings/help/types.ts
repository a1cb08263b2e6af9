/** `key` is its caption, `name` what is shown, and `value` the link behind it, if any. */
export interface AboutEntry {
  key: string
  name: string
  value?: string
}
