/*
 * Turns the JSON text of a feed entry into an item and reports the plays of its video as events.
 * Reading fills the ids and likes first, then the author or the service's word or course, and last
 * the video, so an error leaves the earlier fields in place. reportVideoPlay opens a play and a
 * repeating show report, onCompleted counts the ends reached, and reportVideoOver closes the play
 * and sums it up, doing nothing when none is open. The daily word has its own pair of start and
 * leave, which shares the finished flag with the plays.
 */
import type { CourseFacts, LessonRow } from "@/channels/service/course";
import type {
  FeedAuthor,
  FeedContent,
  FeedData,
  FeedFilm,
  ServiceData,
  ServiceInfo,
} from "@/channels/service/feed_item";
import type { Picture } from "@/channels/service/im";
import { onQZEvent } from "@/common/util/applog";
import { Alog } from "@/packages/zr_alog/alog";
import type {
  VideoPlayerValue,
  VideoStatusListener,
} from "@/packages/zr_video_player_qz/video_player_value";
import {
  asInt,
  asList,
  asNumber,
  asText,
  fieldsOf,
  isMap,
  parseJson,
  type Unread,
} from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { Timer, elapsedSince } from "@/toolkit/timer";
import { DailyWord } from "@/word/model/daily_word";
import { WordItem } from "@/word/model/word_card";

const categoryName = "mirelo_smallvideo";
const showInterval = 60_000;

let lastKey = 0;

/** Where a play is reported from. */
interface PlayPlace {
  enterChannel?: string;
  enterFrom?: string;
}

/** An item of a video feed. It also reports how its video is watched. */
export class VideoFeed implements VideoStatusListener {
  /** Names the item among those on the screen; its index changes. */
  readonly key = ++lastKey;
  /** The JSON text that the item was read from, and is stored as. */
  content: string | undefined;
  source: string | undefined;
  gid: string | undefined;
  title: string | undefined;
  authorName: string | undefined;
  avatarUrl: string | undefined;
  originUserId: string | undefined;
  coverUrl: string | undefined;
  videoId: string | undefined;
  width: number | undefined;
  height: number | undefined;
  /** Height by width. */
  ratio = 16 / 9;
  duration = 0;
  diggCount: number | undefined;
  liked = false;
  /** Absent for videos that belong to no course. */
  courseId: string | undefined;
  lessonId: string | undefined;
  wordItem: WordItem | undefined;
  dailyWord: DailyWord | undefined;
  /** Stands for the card that plans how to learn a book. */
  isStudyPlan = false;
  /** A further question on a word that the feed holds already. */
  isCopy = false;
  /** Put into the feed by a notification, and not yet watched. */
  pushed = false;

  private logPb = "";
  private imprId = "";
  private groupSource = -1;
  /** The running play: its start, its kind, and how often the video has come to its end. */
  private play: { start: number; type: string; count: number } | undefined;
  private nextShow: Timer | undefined;
  /**
   * The longest time any show report has carried, kept across plays: after a play of 120 seconds,
   * a new one still reports at least that.
   */
  private maxDuration = 0;
  /** When the learner came to the daily word. */
  private dailyWordStart: number | undefined;
  /**
   * Set by onCompleted even when no play is open, and reset when a daily word starts.
   */
  private videoFinished = false;

  static studyPlan(this: void): VideoFeed {
    const item = new VideoFeed();
    item.isStudyPlan = true;
    return item;
  }

  /** Keeps what could be read before a damaged part. */
  static fromJson(this: void, content: string | undefined, { source = "feed" } = {}): VideoFeed {
    const item = new VideoFeed();
    item.content = content;
    item.source = source;
    try {
      // Without content the item keeps its defaults and nothing is logged.
      if (content !== undefined) item.read(readObject<FeedContent>(content));
    } catch (error) {
      void Alog.error("video feed", `Video feed decode json error:${textOf(error)}`);
    }
    // The card's own text is parsed without the item's id, so it is handed over here, after the
    // catch, to reach a card that was read before the damage too.
    if (item.wordItem) item.wordItem.gid = item.gid;
    return item;
  }

  /** The same word once more, as a question. */
  copyAQuestion(): VideoFeed {
    // Parsing the text again gives the copy its own card and key, so the changes below do not
    // touch the original.
    const copy = VideoFeed.fromJson(this.content);
    copy.isCopy = true;
    // The card is a text within the text, so its quotes may be escaped.
    copy.content = this.content?.replace(
      /\\?"question\\?":\\?"2/,
      (found) => `${found.slice(0, -1)}1`,
    );
    // The copy was parsed from the unchanged text, so its card needs the same change as the
    // content. With showVideo false, reportVideoPlay refuses the copy.
    if (copy.wordItem) {
      copy.wordItem.question = "1";
      copy.wordItem.showVideo = false;
    }
    return copy;
  }

  getCountShowText(): string {
    const { diggCount = 0 } = this;
    // 9999 stays as it is, while 25,000 becomes 2.5 and is shown as "2.5w".
    return diggCount < 10_000 ? String(diggCount) : `${(diggCount / 10_000).toFixed(1)}w`;
  }

  /** The learner has taken her like back elsewhere. */
  cancelLike(): void {
    if (!this.liked) return;
    this.liked = false;
    // A missing count is taken as 0, and the result never drops below 0.
    this.diggCount = Math.max((this.diggCount ?? 0) - 1, 0);
  }

  toString(): string {
    return this.authorName ? `${this.authorName}:${this.videoId}` : textOf(this.videoId);
  }

  /** `match` tells whether the item is the one on the screen. Answers whether a play has begun. */
  reportVideoPlay({
    match,
    type = "next",
    ...place
  }: PlayPlace & { match: boolean; type?: string }): boolean {
    // One play at a time: a second call is refused until reportVideoOver. The strict comparison
    // lets items without a word through, since for them the value is undefined.
    if (this.play || !match || this.wordItem?.showVideo === false) return false;
    const start = performance.now();
    this.play = { start, type: this.pushed && this.dailyWord ? "push" : type, count: 0 };
    onQZEvent("video_play", { extMap: this.playFacts(this.play.type, place) });
    // The first show goes out at once, the next ones every 60 seconds, all measured from the same
    // start.
    this.reportShow(start);
    this.nextShow = Timer.periodic(showInterval, () => this.reportShow(start));
    return true;
  }

  reportVideoOver({
    controller,
    ...place
  }: PlayPlace & { controller: { readonly value: VideoPlayerValue } | undefined }): void {
    const { play, wordItem } = this;
    if (!play) return;
    // Cleared before anything is sent, so a repeated call finds no play and reports nothing.
    this.play = undefined;
    this.nextShow?.cancel();
    const { position = 0, duration = 0 } = controller?.value ?? {};
    // A word's video that has come to its end twice counts as done; its position would otherwise
    // be added as a third run.
    const isOver = wordItem !== undefined && play.count === 2;
    // Without a controller or a known length there is nothing to divide by, so a tiny share stands
    // in, which rounds to 0 percent.
    const share = duration > 0 ? position / duration : 0.0001;
    const fraction = isOver ? 0 : share;
    const watched = elapsedSince(play.start);
    // A glance of up to half a second leaves the item pushed, so its next play is still reported
    // as a push.
    if (watched > 500) this.pushed = false;
    const choice = this.dailyWord ? "no" : "not_involve";
    // At 4500 of 9000 ms the first run gives 50 percent and a play_count of 0.5; after one full
    // run the same position gives 100 and 1.5.
    const extMap = {
      ...this.playFacts(play.type, place),
      duration: watched,
      percent: play.count > 0 ? 100 : Math.round(fraction * 100),
      play_count: play.count + fraction,
      is_choose: choice,
      is_answer_correct: choice,
    };
    onQZEvent("video_over", { extMap });
  }

  onCompleted(): void {
    this.videoFinished = true;
    if (this.play) this.play.count++;
  }

  reportDailyWordStart(isPrev: boolean): void {
    // The start time doubles as the mark of an open visit, so repeated calls are ignored until
    // reportDailyWordLeave clears it.
    if (!this.dailyWord || this.dailyWordStart !== undefined) return;
    this.videoFinished = false;
    this.dailyWordStart = performance.now();
    const { source, gid } = this;
    onQZEvent("daily_word_impr", { extMap: { source, gid, type: isPrev ? "prev" : "next" } });
  }

  reportDailyWordLeave(): void {
    if (this.dailyWordStart === undefined) return;
    const extMap = {
      gid: this.gid,
      is_finish: this.videoFinished ? "yes" : "no",
      is_choose: "no",
      is_answer_correct: "no",
      stay_time: String(elapsedSince(this.dailyWordStart)),
    };
    this.dailyWordStart = undefined;
    onQZEvent("daily_word_leave", { extMap });
  }

  private playFacts(type: string, { enterChannel = "video", enterFrom = "video" }: PlayPlace) {
    return {
      enter_from: enterFrom,
      enter_channel: enterChannel,
      category_name: categoryName,
      group_id: this.gid,
      group_source: this.groupSource,
      impr_id: this.imprId,
      log_pb: this.logPb,
      type,
      video_from: this.wordItem?.videoFrom ?? (this.courseId ? "mirelo" : "tivvo"),
    };
  }

  private reportShow(start: number): void {
    // Other ids, and a missing one, send no show, as BigInt would throw on most texts that are no
    // number.
    if (!/^\d+$/.test(this.gid ?? "")) return;
    // Ids above 2^53 would lose digits as a plain number.
    const id = BigInt(this.gid ?? 0);
    const duration = elapsedSince(start);
    this.maxDuration = Math.max(this.maxDuration, duration);
    const extMap = {
      log_pb: this.logPb,
      enter_from: "default",
      category_name: "default",
      group_id: id,
      item_id: id,
      content_type: "group",
      duration,
      max_duration: this.maxDuration,
    };
    onQZEvent("client_show", { extMap });
  }

  private read(json: Unread<FeedContent>): void {
    const data = fieldsOf<FeedData>(json.raw_data);
    if (isMap<NonNullable<FeedContent["log_pb"]>>(json.log_pb)) {
      this.logPb = textOf(json.log_pb);
      this.imprId = asText(json.log_pb.impr_id) ?? "";
    }
    this.gid = json.id == null ? undefined : textOf(json.id);
    this.groupSource = asInt(data.group_source) ?? -1;
    const action = fieldsOf<FeedData["action"]>(data.action);
    this.diggCount = asInt(action.digg_count);
    this.liked = asNumber(action.user_digg) === 1;
    if (data.service_info == null)
      this.readAuthor(fieldsOf(fieldsOf<FeedData["user"]>(data.user).info));
    else this.readService(fieldsOf(data.service_info));
    // Has to follow readService: a course name set there stays unless the item brings its own
    // title.
    this.title = asText(data.title) ?? this.title;
    this.readVideo(fieldsOf(data.video), data.large_image_list);
  }

  private readAuthor(info: Unread<FeedAuthor>): void {
    this.avatarUrl = asText(info.avatar_url);
    this.authorName = asText(info.name);
    this.originUserId = info.origin_user_id == null ? undefined : textOf(info.origin_user_id);
  }

  private readService({ qz_data, qz_tivvo_data }: Unread<ServiceInfo>): void {
    const data = fieldsOf<ServiceData>(qz_data);
    const dailyWord = asText(data.daily_word);
    // The second source is consulted just when qz_data is absent altogether, not when it merely
    // lacks a card.
    const card = qz_data == null ? fieldsOf<ServiceData>(qz_tivvo_data).ezf_word : data.ezf_word;
    const word = asText(card ?? data.ezf_recommend);
    // The daily word goes before a card, and a card before a course, so an item gets one of the
    // three.
    if (dailyWord !== undefined) {
      this.dailyWord = DailyWord.fromJson(dailyWord);
      this.wordItem = WordItem.fromDailyWord(this.dailyWord, dailyWord);
    } else if (word !== undefined) {
      this.wordItem = WordItem.fromJsonString(word);
    } else if (qz_data != null) {
      this.readCourse(data);
    }
  }

  private readCourse(data: Unread<ServiceData>): void {
    // All three texts are parsed before a field is set. If one is damaged, the error ends the
    // reading with no course facts taken over, and the video is not reached either.
    const course = readObject<Pick<CourseFacts, "id" | "name">>(data.course);
    const lesson = readObject<Pick<LessonRow, "id">>(data.lesson);
    const teacher = readObject<FeedAuthor>(data.teacher);
    this.title = asText(course.name);
    this.courseId = asText(course.id);
    this.lessonId = asText(lesson.id);
    this.avatarUrl = asText(teacher.avatar_url);
    this.authorName = asText(teacher.name);
  }

  private readVideo(video: Unread<FeedFilm>, covers: unknown): void {
    this.width = asInt(video.width);
    this.height = asInt(video.height);
    // The service gives seconds, the item holds milliseconds: 9 becomes 9000.
    this.duration = (asNumber(video.duration) ?? 0) * 1000;
    this.videoId = asText(video.video_id);
    // A missing or zero side keeps the default ratio and avoids a division by zero.
    if (this.width && this.height) this.ratio = this.height / this.width;
    const [cover] = asList(covers, (image) => asText(fieldsOf<Picture>(image).url)) ?? [];
    const [origin] =
      asList(fieldsOf<FeedFilm["origin_cover"]>(video.origin_cover).url_list, asText) ?? [];
    // A cover address of nothing but spaces counts as missing, and the film's first original cover
    // takes its place.
    this.coverUrl = cover?.trim() ? cover : origin;
  }
}

/** Throws when the text holds no object. */
function readObject<T extends object>(text: unknown): Unread<T> {
  const json = parseJson(textOf(text));
  if (!isMap<T>(json)) throw new TypeError("The text holds no object");
  return json;
}
