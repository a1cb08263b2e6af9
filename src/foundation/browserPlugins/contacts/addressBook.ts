/*
 * Offers a fixed list of sample people in the shape of the device's contacts.
 */
import type { Contact } from '@/foundation/plugins'

const PEOPLE: [name: string, ...numbers: string[]][] = [
  ['陈建国', '138 0013 8001'],
  ['丁晓燕（城南便利）', '139-0013-9002', '0571-88001122'],
  ['高志强', '13700137003'],
  ['何丽华', '136 0013 6004'],
  ['黄师傅 送货', '13500135005'],
  ['林美玲', '15000150006'],
  ['罗文斌', '151 0015 1007'],
  ['孙佳', '15200152008'],
  ['物业前台'],
  ['郑海涛', '186 0018 6009'],
]

/** A browser has no contacts of its own to offer, so these stand in. */
export function findContacts(filter = ''): Contact[] {
  // The filter is compared with the text as written, so `1380013` misses `138 0013`. An empty
  // filter keeps everybody, and a person without numbers gets an empty `phoneNumbers`.
  return PEOPLE.filter((person) => person.some((text) => text.includes(filter))).map(
    ([name, ...numbers]) => ({
      displayName: name,
      name: { formatted: name },
      phoneNumbers: numbers.map((value) => ({
        type: value.startsWith('1') ? 'mobile' : 'work',
        value,
      })),
    }),
  )
}
