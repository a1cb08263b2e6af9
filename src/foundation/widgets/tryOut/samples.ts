/*
 * Stands in for a back end with made-up data. The lists are built once in memory, and replies pass
 * through `slowly`, which delays them and fails them while `isOffline` is true.
 */
import { ref } from 'vue'
import { RequestError } from '@/foundation/core/http'
import { sleep } from '@/foundation/core/time/clock'
import { matchesKeyword } from '..'

const NAMES = [
  '红富士苹果',
  '纯牛奶 250ml',
  '抽纸',
  '加厚加长特大号家用一次性食品级保鲜袋（三卷装）',
]
const PAGE_SIZE = 50
const DELAY_MS = 250

/**
 * Prices are spread by a fixed formula, so they are the same on each run: index 1 gives 79.19, and
 * index 26 wraps round to 58.94.
 */
export const samples = Array.from({ length: 10_000 }, (_, index) => ({
  id: index + 1,
  name: `${NAMES[index % NAMES.length]} ${index + 1}`,
  price: ((index * 7919) % 200_000) / 100,
  quantity: 0,
}))
export type Sample = (typeof samples)[number]

interface Kind {
  id: number
  name: string
  children?: Kind[]
}

export const kinds: Kind[] = [
  {
    id: 1,
    name: '食品',
    children: [
      { id: 2, name: '水果', children: [{ id: 3, name: '苹果' }] },
      { id: 4, name: '乳品' },
    ],
  },
  { id: 5, name: '日用' },
]

export const isOffline = ref(false)

export async function slowly<Reply>(reply: Reply): Promise<Reply> {
  await sleep(DELAY_MS)
  // Checked after the delay, so a switch made during the wait still counts.
  if (isOffline.value) throw new RequestError('noReply')
  return reply
}

/**
 * Pages count from 1, and `total` is the number of pages: all 10,000 samples make 200.
 */
export function getSamples(page: number, { keyword }: { keyword: string }) {
  const found = samples.filter(({ name }) => matchesKeyword(keyword, name))
  return slowly({
    rows: found.slice((page - 1) * PAGE_SIZE, page * PAGE_SIZE),
    total: Math.ceil(found.length / PAGE_SIZE),
    records: found.length,
  })
}

export const sampleChooser = {
  title: '选择商品',
  items: () => slowly(samples),
  key: (sample: Sample) => sample.id,
  text: (sample: Sample) => sample.name,
}
