/*
 * Publishes what the assistant offers before a question is asked: industries, suggested questions
 * for its tabs, sample videos and the tags for a profile. The tips are built from the origin,
 * because they hold absolute links; the tags hold none and are built once, when the module loads.
 * The mounted route serves the films that those links point to, so links and route both depend on
 * VIDEO_PATH and the keys of VIDEOS.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type {
  AssistantDocument,
  AssistantIndustry,
  AssistantTip,
  AssistantVideo,
  TabTips,
} from '@/features/assistant/assistantTypes'
import { type SentTagGroup, TagType } from '@/features/assistant/profile/profileTypes'
import { sendVideo } from '../files/videos'
import type { Area } from '../frame/area'
import { dmsDocument } from '../frame/published'
import { FAILING_QUESTION, REFUSED_QUESTION } from './replies'

const VIDEO_PATH = '/res/business/assistant'
const VIDEOS = { topic: '先说清楚卖什么、给谁看', light: '光从侧面来，货更好看' }
type VideoName = keyof typeof VIDEOS

/**
 * Finds the film beside this module, whatever the working directory, and reads it again on each
 * call. The name goes into the path as it is, so the caller has to check it against VIDEOS first.
 */
const filmOf = (name: string) =>
  readFileSync(createRequire(import.meta.url).resolve(`./videos/${name}.mp4`))

const videoAt = (origin: string, name: VideoName, id: number): AssistantVideo => ({
  id,
  name: VIDEOS[name],
  videoLink: `${origin}${VIDEO_PATH}/${name}.mp4`,
  phoneUrl: `${origin}/drawings/${name === 'topic' ? 'clapper-board' : 'light-bulb'}.2`,
})

const tip = (key: string, value: string, guide?: string): AssistantTip => ({
  key,
  value,
  defaultGuideType: guide,
})

/**
 * industryTips refers to the ids 1 and 2; there are no tips for id 3.
 */
const INDUSTRIES: AssistantIndustry[] = [
  {
    id: 1,
    name: '批发',
    industryList: [
      { id: 11, name: '女装' },
      { id: 12, name: '食品' },
      { id: 13, name: '日用百货' },
    ],
  },
  {
    id: 2,
    name: '零售',
    industryList: [
      { id: 21, name: '女装' },
      { id: 22, name: '童装' },
      { id: 23, name: '食品' },
      { id: 24, name: '茶叶' },
    ],
  },
  // Not for this app.
  { id: 3, name: '餐饮', industryList: [{ id: 31, name: '快餐' }] },
]

/** `buyers` is what a shop of that industry calls those who buy from it. */
function tipsAt(origin: string, buyers: string): TabTips[] {
  const video = videoAt(origin, 'topic', 1)
  // The ids equal the appId values that replyTo answers, so a tip can be asked in its own tab.
  return [
    {
      id: 'IMAssistant',
      topTip: {
        text: '怎么提问，文案更好用？看 4 秒示例',
        link: video.videoLink,
        phoneUrl: video.phoneUrl,
        openLinkType: 'video',
      },
      beforeIMTips: [
        tip('新货到店', `写一条告诉${buyers}新货到店的朋友圈文案`, 'newGoods'),
        tip('周末活动', '写一条周末到店活动的预告'),
        tip('演示：被拒绝', REFUSED_QUESTION),
        tip('演示：中途失败', FAILING_QUESTION),
      ],
      afterIMTips: [tip('再短一点', '再写一版，短一点'), tip('换个语气', '换成更亲切的语气')],
    },
    {
      id: 'IMShortVideo',
      beforeIMTips: [
        tip('带看新货', '写一条带看新货的短视频脚本'),
        tip('开店故事', '写一条讲开店故事的短视频脚本'),
      ],
      afterIMTips: [tip('换个开头', '换一个更抓人的开头')],
      videos: [video, videoAt(origin, 'light', 2)],
    },
    {
      id: 'IMMarketingPlan',
      topTip: {
        text: '方案写好以后怎么用？',
        link: `${origin}/site/help/quickStart.html`,
      },
      beforeIMTips: [
        tip('老客回店', `做一份让老${buyers}回店的方案`),
        tip('节日促销', '做一份节日促销方案'),
      ],
      afterIMTips: [tip('更省钱', '预算再减一半，重新做一份')],
    },
    {
      id: 'IMCustomer',
      beforeIMTips: [tip('节日问候', '写一条节日问候')],
      afterIMTips: [tip('加上新货', '顺便提一句店里到了新货')],
    },
    { id: 'IMSellPoint', afterIMTips: [tip('送礼场景', '从送礼的角度再写一版')] },
  ]
}

const assistantDocument = (origin: string): AssistantDocument => ({
  assistantIndustryConfig: INDUSTRIES,
  industryTips: [
    { assistantIndustryId: 1, tabs: tipsAt(origin, '客户') },
    { assistantIndustryId: 2, tabs: tipsAt(origin, '顾客') },
  ],
})

/** The ids run on through all groups. */
function publishedTags(): SentTagGroup[] {
  // Ids follow the order of the group calls: shop locations take 1 to 4, main businesses 5 to 7,
  // first categories 8 to 11, sub-categories 12 to 21. A name added in the middle shifts the ids
  // after it. Tags saved by users are numbered from 10001 and stay clear of these.
  let id = 0
  const group = (type: number, ...names: string[]) => ({
    type,
    tagList: names.map((name) => ({ id: ++id, name })),
  })
  const shopLocations = group(TagType.shopLocation, '社区店', '商圈店', '批发市场店', '工厂店')
  const mainBusiness = group(TagType.mainBusiness, '批发', '零售', '线上')
  const categories = group(TagType.firstCategory, '女装', '童装', '食品', '日用百货')
  // Ties sub-categories to a first category by its position, so reordering the names in categories
  // would move the children: position 2 is 食品, with id 10.
  const below = (position: number, ...names: string[]) => {
    const { tagList } = group(TagType.secondCategory, ...names)
    return tagList.map((tag) => ({ ...tag, parentId: categories.tagList[position]?.id }))
  }
  return [
    shopLocations,
    {
      ...mainBusiness,
      // What is only sold online needs no sub-categories.
      tagList: mainBusiness.tagList.map((tag) => ({
        ...tag,
        hasSecondCategory: Number(tag.name !== '线上'),
      })),
    },
    categories,
    {
      type: TagType.secondCategory,
      tagList: [
        ...below(0, '连衣裙', '外套', '裤装'),
        ...below(1, '婴幼', '中大童'),
        ...below(2, '茶叶', '零食', '饮料'),
        ...below(3, '洗护', '厨具'),
      ],
    },
    group(TagType.clientFeature, '学生', '上班族', '宝妈', '中老年'),
    group(TagType.role, '老板娘', '店长', '买手'),
    group(TagType.applyAge, '18岁-25岁', '25岁-35岁', '35岁-50岁'),
  ]
}

export const guideArea: Area = {
  endpoints: [
    ...dmsDocument('aiAssistantTip', (origin) => [assistantDocument(origin)]),
    ...dmsDocument('aiAssistantSetting', publishedTags()),
  ],
  mount(app) {
    app.get(`${VIDEO_PATH}/:file`, ({ req }) => {
      // topic.mp4 becomes topic. The own-key check has to come before filmOf, as it keeps other
      // names, even inherited ones such as toString, from reaching the disk.
      const name = req.param('file').replace('.mp4', '')
      if (!Object.hasOwn(VIDEOS, name)) return new Response(null, { status: 404 })
      return sendVideo(filmOf(name), req.header('Range'))
    })
  },
}
