import type { AiQuestion } from '@/features/assistant/assistantTypes'

// There is no language model here, and every text says so. The app holds none of them.

const SAMPLE = '示例文案，非AI生成'

/** The two suggested questions that show what a failure looks like. */
export const REFUSED_QUESTION = '写一条“全网最低价”的广告（演示：被拒绝）'
export const FAILING_QUESTION = '写一篇品牌故事（演示：中途失败）'

export const REFUSAL = {
  reply: '广告里不能用“全网最低价”这样的说法，请换一种写法再问。',
  query: '写一条“***”的广告（演示：被拒绝）',
}

/** By the application that is asked. */
const CARDS: Record<string, ((question: AiQuestion) => string[]) | undefined> = {
  IMAssistant: () => [
    '新货到店，今天开始试卖。\n早来的朋友先挑，卖完要等下一批。',
    '老顾客都说"回头还来"的那几样，我们补齐了货。\n进店报"老朋友"，帮你留一份。',
    '天冷了，路过进来喝口热茶。\n不买也没关系，歇歇脚再走。',
  ],
  IMShortVideo: () => [
    '【开头 3 秒】镜头对着货架："这一排，昨天刚到。"\n【中间】拿起一件，说一个用得上的场景。\n【结尾】"到店找我，报视频里的暗号。"',
    '【开头 3 秒】"开店十年，最常被问的是这一句。"\n【中间】边整理边回答。\n【结尾】"还想问什么，写在下面。"',
  ],
  IMCustomer: ({ clientName = '老朋友' }) => [
    `${clientName}，好久没见您来店里了。\n最近到了几样新货，给您留了一份，有空过来看看。`,
    `${clientName}，您好！上次带走的东西用得还顺手吗？\n有什么不合适的，随时找我。`,
  ],
  IMSellPoint: ({ name = '这件商品' }) => [
    `${name}：拿着顺手，用着省心，家里常备一份。`,
    `${name}，老顾客回头最多的一样。\n"买过一次就不用再挑了。"`,
  ],
}

const PLAN = `# ${SAMPLE}

## 一、目标
一周内让**老顾客**回店一次，顺便带来新朋友。

## 二、怎么做
1. 周一：整理近三个月没来的客户名单
2. 周三：发一条问候，附上到店小礼
3. 周末：店内试用，第二件**半价**

| 时间 | 事情 | 谁来做 |
| --- | --- | --- |
| 周一 | 列名单 | 店长 |
| 周三 | 发问候 | 店员 |
| 周末 | 店内活动 | 全体 |

> 名单不用长，三十位就够。

## 三、怎么看效果
- 回店人数
- 活动当天的销售额
`

/** What the cloud would have had its model write. Most applications answer the JSON text of cards. */
export function replyTo(question: AiQuestion): string | undefined {
  if (question.appId === 'IMMarketingPlan') return PLAN
  const cards = CARDS[question.appId]?.(question).map((text) => `${SAMPLE}\n${text}`)
  return (
    cards &&
    JSON.stringify({
      document_summary: `${SAMPLE}，共 ${cards.length} 条`,
      relevant_sections: cards.map((content_excerpt) => ({ content_excerpt })),
    })
  )
}
