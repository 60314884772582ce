/**
 * Turns short drafts into quiz questions of three options with the place of the right one. In a
 * draft the right option comes first, which is easy to write and check; the mapping at the end
 * moves it to a place worked out from the text of the question. It runs once when the module loads
 * and uses no chance, so options and answer agree and come out the same on each start. Each inner
 * list is one event, and its place in the outer list is the only thing that identifies it.
 */
export interface QuizQuestion {
  /**
   * Does more than ask: its length decides where the right option stands, so even a changed
   * punctuation mark can move the answer. The text also has to be unique over all events, which
   * the content test checks.
   */
  text: string;
  /**
   * Three different texts, in the order in which answer counts them from 0. Sorting or shuffling
   * them later without moving answer along would mark a wrong option as right.
   */
  options: string[];
  /** The place of the right option. */
  answer: number;
}

/**
 * The right option must stand second, straight after the text. The compiler can't tell it from the
 * wrong ones, since all four are strings, so a swapped pair goes unnoticed by both types and
 * tests. What the tuple does enforce is the number: a draft with one wrong option or three doesn't
 * compile. The wrong ones keep their order in the finished question.
 */
type Draft = [text: string, right: string, wrong: string, wrong: string];

/** Each goes from easy to hard. */
const drafts: Draft[][] = [
  [
    ["“苹果”用英语怎么说？", "apple", "pear", "peach"],
    ["下列哪个单词表示颜色？", "purple", "people", "pepper"],
    ["I ___ a student.", "am", "is", "are"],
    ["“星期三”是哪个单词？", "Wednesday", "Thursday", "Tuesday"],
    ["下列哪个单词是动词？", "arrive", "arrival", "airport"],
    ["“How's it going?” 可以怎么回答？", "Pretty good.", "By bus.", "To the park."],
    ["“雨下得很大”，地道的说法是：", "It's pouring.", "It's dropping.", "It's landing."],
    ["“Break a leg!” 是什么意思？", "祝你好运", "小心摔倒", "别多管闲事"],
  ],
  [
    ["“谢谢”用英语怎么说？", "Thank you", "Sorry", "Excuse me"],
    ["下列哪个是水果？", "grape", "grass", "glass"],
    ["She ___ coffee every day.", "drinks", "drink", "drinking"],
    ["“厨房”是哪个单词？", "kitchen", "chicken", "kitten"],
    ["child 的复数是：", "children", "childs", "childrens"],
    ["“I'm full.” 是什么意思？", "我吃饱了", "我很忙", "我来付钱"],
    ["___ umbrella is this?", "Whose", "Who's", "Whom"],
    ["once in a blue moon 是什么意思？", "极少发生", "每月一次", "月色很美"],
  ],
  [
    ["“猫”用英语怎么说？", "cat", "cap", "cup"],
    ["在中国，下列哪个月是夏天？", "July", "January", "November"],
    ["There ___ two books on the desk.", "are", "is", "be"],
    ["library 是什么地方？", "图书馆", "实验室", "理发店"],
    ["go 的过去式是：", "went", "goed", "gone"],
    ["“To go, please.” 是什么意思？", "请打包带走", "我要走了", "请快一点"],
    ["哪个单词里的 k 不发音？", "know", "kind", "key"],
    ["“It's on me.” 是什么意思？", "我请客", "我来洗碗", "都怪我"],
  ],
  [
    ["“早上好”用英语怎么说？", "Good morning", "Good night", "Good luck"],
    ["下列哪个单词和天气有关？", "cloudy", "lucky", "busy"],
    ["I have ___ apple.", "an", "a", "any"],
    ["“昨天”是哪个单词？", "yesterday", "tomorrow", "today"],
    ["borrow 是什么意思？", "借入", "借出", "归还"],
    ["“Help yourself!” 是什么意思？", "请随便吃", "救命啊", "自己去做饭"],
    ["He has lived here ___ 2015.", "since", "for", "during"],
    ["a piece of cake 比喻什么？", "小事一桩", "生活甜蜜", "分一杯羹"],
  ],
  [
    ["“牛奶”用英语怎么说？", "milk", "meal", "mile"],
    ["下列哪个是交通工具？", "subway", "highway", "runway"],
    ["___ you like tea?", "Do", "Are", "Does"],
    ["expensive 的反义词是：", "cheap", "rich", "heavy"],
    ["“What time is it?” 可以怎么回答？", "Half past six.", "Six dollars.", "Six years old."],
    ["“堵车”是哪个词组？", "traffic jam", "traffic light", "car park"],
    ["I'm looking forward to ___ you.", "seeing", "see", "saw"],
    ["“I'm under the weather.” 是什么意思？", "我身体不舒服", "我在外面", "我喜欢晴天"],
  ],
  [
    ["“妈妈的妹妹”用英语怎么说？", "aunt", "uncle", "niece"],
    ["下列哪个单词表示职业？", "teacher", "winter", "weather"],
    ["My brother is taller ___ me.", "than", "then", "that"],
    ["“护照”是哪个单词？", "passport", "password", "airport"],
    ["foot 的复数是：", "feet", "foots", "feets"],
    ["“Hold on.” 是什么意思？", "请稍等", "抓紧了", "挂断吧"],
    ["If it ___ tomorrow, we'll stay home.", "rains", "will rain", "rained"],
    ["“It cost an arm and a leg.” 是什么意思？", "非常贵", "受了重伤", "手忙脚乱"],
  ],
  [
    ["“绿色”用英语怎么说？", "green", "great", "gray"],
    ["一年有几个 seasons？", "四个", "七个", "十二个"],
    ["We ___ dinner at six yesterday.", "had", "have", "has"],
    ["receipt 是什么？", "收据", "食谱", "接待员"],
    ["下列哪个单词拼写正确？", "tomorrow", "tommorow", "tomorow"],
    ["“Thank you.” 可以怎么回答？", "You're welcome.", "That's wrong.", "I'm fine."],
    ["“He gave up smoking.” 是什么意思？", "他戒烟了", "他开始抽烟了", "他递来一支烟"],
    ["hit the books 是什么意思？", "用功学习", "乱扔书本", "去逛书店"],
  ],
  [
    ["“七”用英语怎么说？", "seven", "eleven", "six"],
    ["下列哪个可以喝？", "juice", "jeans", "jacket"],
    ["Don't ___ late!", "be", "are", "is"],
    ["“邻居”是哪个单词？", "neighbor", "number", "member"],
    ["easy 的比较级是：", "easier", "more easy", "easyer"],
    ["“Check, please!” 是什么意思？", "请结账", "请检查", "请上菜"],
    ["She is good ___ singing.", "at", "in", "on"],
    ["spill the beans 是什么意思？", "泄露秘密", "打翻饭碗", "浪费粮食"],
  ],
  [
    ["“鞋子”用英语怎么说？", "shoes", "shorts", "shirts"],
    ["下列哪种动物会飞？", "eagle", "whale", "tiger"],
    ["These ___ my keys.", "are", "is", "am"],
    ["weather 是什么意思？", "天气", "是否", "羽毛"],
    ["“对不起，我迟到了”用英语怎么说？", "Sorry I'm late.", "Sorry I'm last.", "Sorry I'm lately."],
    ["“I'm just looking.” 通常在哪儿说？", "商店", "医院", "考场"],
    ["The movie was so ___ that I fell asleep.", "boring", "bored", "bore"],
    ["“Are you pulling my leg?” 是什么意思？", "你在逗我吗", "你要绊倒我吗", "你能扶我吗"],
  ],
  [
    ["“星期天”用英语怎么说？", "Sunday", "Monday", "Saturday"],
    ["下列哪个是身体部位？", "shoulder", "soldier", "shower"],
    ["How ___ water do you drink a day?", "much", "many", "long"],
    ["Please ___ me your pen.", "lend", "borrow", "keep"],
    ["mouse（老鼠）的复数是：", "mice", "mouses", "mices"],
    ["“Long time no see!” 是什么意思？", "好久不见", "看不清楚", "时间不早了"],
    ["This is a hospital. You ___ smoke here.", "mustn't", "needn't", "may"],
    ["“Let's call it a day.” 是什么意思？", "今天就到这儿吧", "我们定个日子吧", "明天给我打电话吧"],
  ],
  [
    ["“大象”用英语怎么说？", "elephant", "elegant", "element"],
    ["下列哪个东西在厨房里？", "fridge", "bridge", "village"],
    ["I can ___ English.", "speak", "speaks", "speaking"],
    ["quiet 是什么意思？", "安静的", "相当", "辞职"],
    ["“开灯”用英语怎么说？", "turn on the light", "open the light", "drive the light"],
    ["“Make yourself at home.” 是什么意思？", "别拘束，请随意", "你快回家吧", "自己做家务"],
    ["He suggested ___ a taxi.", "taking", "to take", "takes"],
    ["when pigs fly 是什么意思？", "绝不可能", "马上就来", "年年有余"],
  ],
  [
    ["“面包”用英语怎么说？", "bread", "break", "breath"],
    ["一小时有多少 minutes？", "60", "24", "100"],
    ["Where ___ you born?", "were", "did", "are"],
    ["free coffee 里的 free 是什么意思？", "免费的", "自由的", "有空的"],
    ["“吃药”用英语怎么说？", "take medicine", "eat medicine", "bite medicine"],
    ["“I'm all ears.” 是什么意思？", "我洗耳恭听", "我耳朵疼", "我听够了"],
    ["Neither Tom nor his friends ___ here.", "are", "is", "was"],
    ["bite off more than you can chew 是什么意思？", "贪多嚼不烂", "吃得太快", "说话不算数"],
  ],
];

/** The questions of one event each. */
export const quizzes: readonly QuizQuestion[][] = drafts.map((quiz) =>
  quiz.map(([text, right, ...wrong]) => {
    // Wherever the length of the text puts it, no player finds a pattern.
    const answer = text.length % 3;
    // The wrong options are cut at the answer's place and the right one goes into the cut. The
    // text “苹果”用英语怎么说？ has 11 characters with its quotes, 11 % 3 is 2, and the options become
    // pear, peach, apple. For I ___ a student. the length is 16, the place 1, and the order is,
    // am, are. With 9 characters, as in the question on the past tense of go, the place is 0 and
    // the right option stays in front. The remainder is never above 2, so two wrong options are
    // just enough to fill the other places.
    return { text, options: [...wrong.slice(0, answer), right, ...wrong.slice(answer)], answer };
  }),
);
