/*
 * Answers the requests about what a learner studies: categories, topics, practised topics, weak
 * words and sentences, and single recordings. Most handlers first get the learner from the
 * request, then read her progress and readings through the other modules and wrap the result in an
 * envelope. How far a topic is known is not looked up but worked out from its stars each time, and
 * the counts and the status filter rest on that same rule. Long lists are cut into pages before
 * their entries are turned into what the client gets. Nothing is kept here between requests.
 */
import type { Context } from "hono";
import type { StudyRoutes } from "@/channels/service/study";
import { type Topic, dialogueOf } from "./content/topic_category";
import { topicCategories } from "./content/topics";
import { cardOfWord, dictionaryWord, lookUp } from "./dictionary";
import { failure, success } from "./envelope";
import { goodScore, sentenceReading, sentencesToImprove, wordsToImprove } from "./readings";
import { serve } from "./serve";
import { allTopics, findTopic, progressIn, spokenBy } from "./topic_progress";
import { learnerOf, studyTopic } from "./topics";

/** How well a topic is known. Who has read it without its text masters it. */
const mastery = { all: -1, new: 0, begun: 1, mastered: 2 };
/**
 * From this many stars on, a topic counts as mastered; 1 or 2 stars mean it is begun.
 */
const masterStar = 3;
/**
 * Asked for as cid, this stands for the learner's own practised topics and not for an entry of
 * topicCategories. It is compared as text, as it comes from the query.
 */
const recentCategory = "99998";

/**
 * Gives one of the values new, begun or mastered, and not all, which serves only as a filter and a
 * total. With 0 stars a topic is new, with 2 begun, with 3 mastered.
 */
function masteryOf(learner: string, { id }: Topic): number {
  // No progress and progress without a star both count as 0, so a topic that was spoken can still
  // be new.
  const { star = 0 } = progressIn(learner, id) ?? {};
  if (star === 0) return mastery.new;
  return star >= masterStar ? mastery.mastered : mastery.begun;
}

/**
 * Counts topics by mastery, with the total under the key of mastery.all. Three topics with 0, 2
 * and 3 stars give 3 for all and 1 each for new, begun and mastered. A state that no topic is in
 * has no key at all, so whoever reads a count must fall back to 0.
 */
function countsOf(learner: string, topics: readonly Topic[]): Record<string, number> {
  const counts: Record<string, number> = { [mastery.all]: topics.length };
  for (const topic of topics) {
    const key = masteryOf(learner, topic);
    counts[key] = (counts[key] ?? 0) + 1;
  }
  return counts;
}

/** What the learner has spoken, the latest first. */
const practised = (learner: string) =>
  spokenBy(learner).flatMap(({ topic }) => findTopic(topic) ?? []);

/** The part of a list that is asked for. A count of 0 asks only how long it is. */
function pageOf<T>(context: Context, all: readonly T[]) {
  // Query values are text, so the defaults are text as well and are turned into numbers below.
  const { count = "20", offset = "0" } = context.req.query();
  // A negative offset would make slice count from the end of the list, so it is raised to 0.
  const start = Math.max(Number(offset), 0);
  const items = all.slice(start, start + Math.max(Number(count), 0));
  // Counted from the items really taken, not from the count asked for. Of 45 entries, offset 20
  // and count 20 end at 40 with more to come; offset 40 yields 5 items and ends at 45, with no
  // more. The client can send this back as its next offset. With a count of 0 it equals the start.
  const end = start + items.length;
  return { items, place: { has_more: end < all.length, offset: end, total: all.length } };
}

/** A line as the learner has read it last. */
function sentenceOf(learner: string, topic: Topic, index: number) {
  // A line not yet read has no reading: score and audio stay undefined, and the list of unfamiliar
  // words is empty.
  const { score, audio, badWords } = sentenceReading(learner, topic.id, index) ?? {};
  // The order matters: the fields set here come after those of the dialogue line and win over any
  // of the same name.
  return {
    ...dialogueOf(topic)[index],
    ...{ TopicId: topic.id, Index: index, Score: score, AudioId: audio },
    UnfamiliarWordIndexes: badWords ?? [],
  };
}

/** What a learner has practised, and what she has still to improve. */
export const study = serve<StudyRoutes>({
  "GET /qz_study/v1/category": (context) => {
    const learner = learnerOf(context);
    // The list has the latest first, so this is the topic spoken last among those that can still
    // be found. It is undefined for a learner who has not spoken yet, and RecentStudy with it.
    const [recent] = practised(learner);
    // Keeps one entry per topic, repeats included, because level_cnt below counts how often each
    // level occurs. Levels 1, 1 and 2 become 2 for level 1 and 1 for level 2.
    const levels = allTopics.map(({ level }) => level);
    return success(context, {
      sentences: sentencesToImprove(learner).length,
      words: wordsToImprove(learner).length,
      RecentStudy: recent && studyTopic(recent, learner),
      CategoryList: topicCategories.map(({ id, name, nameEn, topics }) => {
        // Sent whole as Status, and also the source of the Study and Master sums.
        const counts = countsOf(learner, topics);
        // The key is missing as long as nothing in the category is mastered.
        const master = counts[mastery.mastered] ?? 0;
        // Study includes the mastered topics: with 5 topics, 2 of them begun and 1 mastered, Study
        // is 3 and Master 1. The picture is that of the first topic, and a category without topics
        // has none.
        return {
          ...{ CId: id, NameCh: name, NameEn: nameEn, Topics: topics.length, Status: counts },
          ...{ Study: master + (counts[mastery.begun] ?? 0), Master: master },
          ImageUrl: topics[0] && studyTopic(topics[0], learner).ImageUrl,
        };
      }),
      level_cnt: Object.fromEntries(
        levels.map((level) => [level, levels.filter((other) => other === level).length]),
      ),
    });
  },
  "GET /qz_study/v1/topic": (context) => {
    const learner = learnerOf(context);
    const { cid, level } = context.req.query();
    // An unknown cid yields an empty list and not a failure.
    const category = topicCategories.find(({ id }) => id === cid)?.topics ?? [];
    // Without a level this compares with NaN, which equals nothing, so the list is empty.
    const ofLevel = allTopics.filter((topic) => topic.level === Number(level));
    // The recent category has to be tested first, since it is also a non-empty cid and would
    // otherwise be looked for among the categories. The level counts only when no cid is given.
    const topics = cid === recentCategory ? practised(learner) : cid ? category : ofLevel;
    return success(context, { Topics: topics.map((topic) => studyTopic(topic, learner)) });
  },
  "GET /qz_study/v1/topic/:id": (context) => {
    const learner = learnerOf(context);
    const topic = findTopic(context.req.param("id"));
    // Leaves before progress and lines are read, as both need a topic that exists.
    if (!topic) return failure(context, 1012, "没有这个主题");
    return success(context, {
      Star: progressIn(learner, topic.id)?.star ?? 0,
      Dialogue: topic.lines.map((_, index) => sentenceOf(learner, topic, index)),
    });
  },
  "GET /qz_study/v1/config": (context) => {
    // Shared by both lists below; the one for all topics adds the state new at its end.
    const studied = [
      { Status: mastery.all, text: "全部" },
      { Status: mastery.begun, text: "学习中" },
      { Status: mastery.mastered, text: "已掌握" },
    ];
    // All four thresholds are the one goodScore that comes from the readings, so a change there
    // reaches words and sentences alike.
    return success(context, {
      topic_info: [...studied, { Status: mastery.new, text: "未学习" }],
      study_topic_info: studied,
      skip_display_threshold: { word_score: goodScore, sentence_score: goodScore },
      remove_score_threshold: { word: goodScore, sentence: goodScore },
    });
  },
  "GET /qz_study/v1/study_topic": (context) => {
    const learner = learnerOf(context);
    // Without a status every practised topic is listed. The number has to be one of the values in
    // mastery; with any other the list is empty.
    const status = Number(context.req.query("status") ?? mastery.all);
    // Filtered before the page is cut, so total, offset and has_more speak of the matching topics
    // only.
    const { items, place } = pageOf(
      context,
      practised(learner).filter(
        (topic) => status === mastery.all || masteryOf(learner, topic) === status,
      ),
    );
    return success(context, { Topics: items.map((topic) => studyTopic(topic, learner)), ...place });
  },
  "GET /qz_study/v1/study_topic/count": (context) => {
    const learner = learnerOf(context);
    // Counts only topics the learner has spoken. One that has no star yet appears under new.
    return success(context, { Status: countsOf(learner, practised(learner)) });
  },
  "GET /qz_study/v1/word": (context) => {
    // The page is cut before the dictionary is asked, so its place refers to the full list of
    // words to improve.
    const { items, place } = pageOf(context, wordsToImprove(learnerOf(context)));
    // A word without an entry drops out here. A page may thus hold fewer words than its count
    // while the offset still moves past them, and the next page neither repeats nor skips any.
    const words = items.flatMap(({ word }) => dictionaryWord(word) ?? []);
    return success(context, { words: words.map(cardOfWord), ...place });
  },
  "GET /qz_study/v1/sentence": (context) => {
    const learner = learnerOf(context);
    const { items, place } = pageOf(context, sentencesToImprove(learner));
    // Only the topic's id and the line are known here, so the topic is looked up first. Sentences
    // whose topic cannot be found are left out, while the place still counts them.
    const sentences = items.flatMap(({ topic, line }) => {
      const found = findTopic(topic);
      return found ? [sentenceOf(learner, found, line)] : [];
    });
    return success(context, { sentences, ...place });
  },
  "GET /qz_study/v1/dictionary": (context) => {
    const { word = "" } = context.req.query();
    const card = lookUp(word);
    // The key is the word exactly as it was asked for, so the client finds the card under its own
    // spelling. A word that is not found gives an empty object, not a failure.
    return success(context, { words: card ? { [word]: card } : {} });
  },
  "GET /qz_rtc/v1/audio_id": (context) => {
    const { topic_id = "", sentence_index = "" } = context.req.query();
    // The index goes on as the text from the query, while sentenceOf passes a number, so
    // sentenceReading has to find the same reading for both. Where there is none, audio_id is
    // undefined.
    const reading = sentenceReading(learnerOf(context), topic_id, sentence_index);
    return success(context, { audio_id: reading?.audio });
  },
});
