/** One product in several kinds: name, kinds, drawing, size, main unit and its sale price. */
type Product = [string, string, string, string, string, number]

/**
 * One category with the goods in it. `assortment.ts` makes a goods item of each kind of each
 * product, so the first shelf, with 6, 5, 4, 3 and 3 kinds, yields 21. A `pack` applies to all
 * products of the shelf and adds a second unit to each; its rate counts main units, whatever the
 * product's main unit is. Unit names, here and in the products, must be in `UNIT_NAMES`, because
 * `unitIdOf` gives 0 for others.
 */
interface Shelf {
  /**
   * Several shelves may share a parent, which is then inserted once. The child's name must be
   * unique among all categories, since goods are tied to their category by that name alone. The
   * fixed goods name some of these children too, for example 饼干糕点, so a new name here has to be
   * carried over there.
   */
  category: [parent: string, child: string]
  /**
   * Needs at least one entry, as a product picks its brand by its place modulo the length. With
   * two brands, the first gets products 0, 2 and 4 and the second gets 1 and 3: 清泉山 makes the
   * juice, 果然鲜 the soda. A brand added here enters the `brands` table without further work.
   */
  brands: string[]
  /** The larger unit that its products also sell in. */
  pack?: [unit: string, rate: number]
  /**
   * The kinds are split at spaces, so a kind can't contain one. The kind goes before the product's
   * name: 鲜橙 and 果汁 give 清泉山 鲜橙果汁. Putting a product in the middle moves those after it by one
   * place, which changes their brand where a shelf has two and also the drawing variant they ask
   * for.
   */
  products: Product[]
}

/**
 * The order decides the order in which categories, brands and shelf goods are inserted. Fixed
 * goods, clothes and appliances come before the shelf goods, so a change here leaves their SKU ids
 * alone but shifts those of the shelf goods after it. When more goods are wanted than the basic
 * assortment has, this whole range is run through again from the top, with an edition number after
 * each name.
 */
export const SHELVES: Shelf[] = [
  {
    category: ['酒水饮料', '水与饮料'],
    brands: ['清泉山', '果然鲜'],
    pack: ['箱', 12],
    products: [
      ['果汁', '鲜橙 苹果 葡萄 水蜜桃 芒果 山楂', 'beverage-box', '1L', '盒', 9.9],
      ['汽水', '柠檬味 橘子味 荔枝味 白桃味 菠萝味', 'cup-with-straw', '480ml', '瓶', 3.5],
      ['奶茶', '原味 香芋 抹茶 黑糖珍珠', 'bubble-tea', '400ml', '瓶', 6],
      ['椰汁', '生榨 低糖 果肉型', 'coconut', '245ml', '罐', 4.5],
      ['运动饮料', '青柠味 西柚味 海盐味', 'tropical-drink', '600ml', '瓶', 5],
    ],
  },
  {
    category: ['酒水饮料', '酒类'],
    brands: ['江南坊', '麦浪'],
    pack: ['箱', 6],
    products: [
      ['啤酒', '纯生 原浆 小麦白 黑麦', 'beer-mug', '500ml', '罐', 6.5],
      ['葡萄酒', '干红 干白 桃红', 'wine-glass', '750ml', '瓶', 88],
      ['黄酒', '三年陈 五年陈 十年陈', 'sake', '500ml', '瓶', 26],
      ['白酒', '浓香型 酱香型 清香型', 'bottle-with-popping-cork', '500ml', '瓶', 138],
    ],
  },
  {
    category: ['酒水饮料', '茶与冲调'],
    brands: ['云雾间'],
    products: [
      ['茶叶', '龙井 铁观音 茉莉花 普洱 金骏眉', 'teacup-without-handle', '250g', '罐', 68],
      ['咖啡', '速溶 挂耳 冻干 拿铁', 'hot-beverage', '20条', '盒', 32.8],
      ['蜂蜜', '洋槐 枣花 百花', 'honey-pot', '500g', '瓶', 39],
      ['燕麦片', '即食 水果 牛奶', 'bowl-with-spoon', '700g', '袋', 22.5],
    ],
  },
  {
    category: ['休闲食品', '饼干糕点'],
    brands: ['麦香园', '好味来'],
    pack: ['箱', 20],
    products: [
      ['曲奇', '黄油 巧克力 蔓越莓 抹茶 椰蓉', 'cookie', '200g', '盒', 12.8],
      ['蛋糕', '蒸奶 海绵 芝士 红枣', 'shortcake', '400g', '袋', 15.9],
      ['月饼', '蛋黄莲蓉 五仁 豆沙 流心', 'moon-cake', '100g', '个', 8],
      ['米饼', '海苔 酱烧 咸蛋黄', 'rice-cracker', '150g', '袋', 6.9],
      ['吐司', '全麦 牛乳 紫薯', 'bread', '360g', '袋', 10.5],
    ],
  },
  {
    category: ['休闲食品', '糖果坚果'],
    brands: ['好味来', '甜心派'],
    pack: ['箱', 30],
    products: [
      ['软糖', '草莓 蓝莓 酸奶 可乐 什锦', 'candy', '120g', '袋', 5.5],
      ['巧克力', '牛奶 榛仁 纯黑 白', 'chocolate-bar', '84g', '盒', 13.5],
      ['棒棒糖', '水果 牛奶 话梅', 'lollipop', '20支', '袋', 9],
      ['花生', '五香 蒜香 麻辣 奶油', 'peanuts', '300g', '袋', 8.8],
      ['爆米花', '焦糖 奶油 海盐', 'popcorn', '150g', '桶', 7.5],
      ['板栗仁', '原味 蜜汁', 'chestnut', '100g', '袋', 9.9],
    ],
  },
  {
    category: ['粮油调味', '米面粮油'],
    brands: ['丰禾'],
    products: [
      ['大米', '长粒香 珍珠 丝苗 稻花香', 'cooked-rice', '5kg', '袋', 42],
      ['挂面', '鸡蛋 荞麦 龙须 刀削', 'spaghetti', '900g', '包', 8.5],
      ['食用油', '花生 玉米 菜籽 葵花籽', 'sunflower', '5L', '桶', 79.9],
      ['杂粮', '红豆 绿豆 黑米 小米 薏仁', 'beans', '1kg', '袋', 14.8],
    ],
  },
  {
    category: ['粮油调味', '调味速食'],
    brands: ['老灶台', '丰禾'],
    pack: ['箱', 24],
    products: [
      ['方便面', '红烧牛肉 酸菜 番茄 香菇鸡 藤椒', 'steaming-bowl', '110g', '桶', 4.5],
      ['辣椒酱', '豆豉 蒜蓉 牛肉 剁椒', 'hot-pepper', '280g', '瓶', 11.5],
      ['罐头', '黄桃 午餐肉 豆豉鱼 橘子', 'canned-food', '340g', '罐', 12],
      ['食盐', '加碘 低钠 海藻', 'salt', '400g', '袋', 2.5],
      ['火锅底料', '牛油 清油 菌汤 番茄', 'pot-of-food', '220g', '袋', 13.9],
    ],
  },
  {
    category: ['日用百货', '纸品清洁'],
    brands: ['洁家', '柔云'],
    pack: ['件', 10],
    products: [
      ['卷纸', '有芯 无芯 本色 加厚', 'roll-of-paper', '12卷', '提', 24.9],
      ['洗衣液', '薰衣草 樱花 除菌 婴儿', 'bubbles', '3kg', '瓶', 35],
      ['百洁布', '双面 加厚 金刚砂', 'sponge', '5片', '包', 6],
      ['扫把', '软毛 硬毛 折叠', 'broom', '', '把', 18],
      ['水桶', '手提 带盖 折叠', 'bucket', '15L', '个', 16.5],
    ],
  },
  {
    category: ['日用百货', '个人护理'],
    brands: ['柔云', '草本堂'],
    pack: ['箱', 24],
    products: [
      ['洗发水', '去屑 柔顺 控油 生姜', 'lotion-bottle', '750ml', '瓶', 39.9],
      ['香皂', '柠檬 芦荟 牛奶 艾草', 'soap', '115g', '块', 4.8],
      ['牙刷', '软毛 中毛 儿童 炭丝', 'toothbrush', '', '支', 5.9],
      ['剃须刀', '双层 三层 五层', 'razor', '', '把', 19.9],
      ['创可贴', '防水 透气 卡通', 'adhesive-bandage', '20片', '盒', 7],
    ],
  },
  {
    category: ['日用百货', '厨具家居'],
    brands: ['洁家', '巧匠'],
    products: [
      ['筷子', '楠竹 鸡翅木 合金', 'chopsticks', '10双', '包', 12],
      ['煎锅', '不粘 铸铁 麦饭石', 'cooking', '28cm', '个', 69],
      ['菜刀', '切片 斩骨 多用', 'kitchen-knife', '', '把', 45],
      ['茶壶', '陶瓷 玻璃 紫砂', 'teapot', '800ml', '个', 58],
      ['雨伞', '三折 长柄 自动 防晒', 'umbrella', '', '把', 29],
      ['收纳篮', '藤编 塑料 棉麻', 'basket', '', '个', 15],
    ],
  },
  {
    category: ['文具玩具', '办公文具'],
    brands: ['文博'],
    pack: ['盒', 12],
    products: [
      ['中性笔', '黑色 蓝色 红色', 'pen', '0.5mm', '支', 1.5],
      ['铅笔', 'HB 2B 彩色', 'pencil', '', '支', 0.8],
      ['笔记本', '横线 方格 空白 线圈', 'notebook', 'A5', '本', 5],
      ['剪刀', '办公 学生 裁缝', 'scissors', '', '把', 7.5],
    ],
  },
  {
    category: ['文具玩具', '玩具体育'],
    brands: ['乐童'],
    products: [
      ['毛绒熊', '棕色 米白 粉色', 'teddy-bear', '40cm', '个', 45],
      ['拼图', '动物 地图 星空', 'puzzle-piece', '500片', '盒', 28],
      ['篮球', '室内 室外 儿童', 'basketball', '', '个', 79],
      ['羽毛球拍', '入门 碳素', 'badminton', '2支', '套', 89],
    ],
  },
  {
    category: ['家电数码', '电工配件'],
    brands: ['明达'],
    products: [
      ['灯泡', '暖光 白光 感应', 'light-bulb', '9W', '个', 8.9],
      ['电池', '5号 7号 纽扣', 'battery', '4粒', '包', 9.5],
      ['插线板', '三孔位 六孔位 带USB', 'electric-plug', '3m', '个', 36],
      ['手电筒', '强光 迷你 充电', 'flashlight', '', '个', 25],
    ],
  },
]

/** Goods in colours and sizes: name, drawing, main unit, sale price, colours, sizes. */
export const CLOTHES: [string, string, string, number, string, string][] = [
  ['直筒牛仔裤', 'jeans', '条', 129, '黑色 蓝色', 'M L XL'],
  ['碎花连衣裙', 'dress', '件', 159, '红色 蓝色', 'S M L'],
  ['加厚风衣', 'coat', '件', 269, '黑色 灰色', 'M L XL XXL'],
  ['运动短裤', 'shorts', '条', 49, '黑色 灰色 绿色', 'M L XL'],
  ['中筒棉袜', 'socks', '双', 6, '白色 黑色 灰色', ''],
  ['棒球帽', 'billed-cap', '个', 35, '红色 黑色 蓝色', ''],
  ['羊毛围巾', 'scarf', '条', 79, '红色 灰色', ''],
]

/** Goods with serial numbers: name, drawing, model, sale price. */
export const APPLIANCES: [string, string, string, number][] = [
  ['蓝牙耳机', 'headphone', 'H20', 169],
  ['便携收音机', 'radio', 'R6', 89],
  ['智能手表', 'watch', 'W3', 399],
  ['液晶电视', 'television', '43英寸', 1299],
]
