import type { Challenge, Dialogue, DialogueClip } from "@/channels/service/challenge";
import { LessonInteractType } from "@/common/model/lesson_types";
import { Subtitle } from "@/course/model/subtitle";
import { asList, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";

/** One clip of the dialogue, and the keys of those that may follow. */
export interface ChallengeNode {
  key: string;
  videoName: string;
  line: Subtitle | undefined;
  next: string | undefined;
  /** After a good and after a bad reading. */
  good: string | undefined;
  bad: string | undefined;
}

/** The dialogue of a lesson that the learner takes a part in. */
export class ChallengeDetail {
  readonly teacher: { name: string; avatar: string };
  readonly courseId: string;
  readonly target: string;
  /** The film that shows before the start; empty without one. */
  readonly teachingVid: string;
  readonly nextLesson: string | undefined;
  /** Whether the lesson has no class to go to. */
  readonly isChallengeOnly: boolean;
  /** The addresses of the archives with the clips. */
  readonly archives: string[];
  readonly rootKey: string;
  readonly nodes: ReadonlyMap<string, ChallengeNode>;

  constructor(data: Unread<Challenge>) {
    const lesson = fieldsOf<Dialogue>(data.lesson_data);
    const teacher = fieldsOf<Challenge["teacher"]>(data.teacher);
    this.teacher = { name: asText(teacher.name) ?? "", avatar: asText(teacher.avatar) ?? "" };
    this.courseId = asText(lesson.course_id) ?? "";
    this.target = asText(lesson.target) ?? "";
    this.teachingVid = asText(lesson.teaching_vid)?.trim() ?? "";
    const next = asText(data.next_lesson);
    this.nextLesson = next && next !== "-1" ? next : undefined;
    this.isChallengeOnly = lesson.interact_type === LessonInteractType.noClass;
    const archives = asList(data.zip_urls, addressOf) ?? [];
    this.archives = archives.length > 0 ? archives : (asList([data.zip_url], addressOf) ?? []);
    this.rootKey = asText(lesson.challenge_root_id) ?? "";
    const nodes = Object.entries(fieldsOf(lesson.challenge_videos));
    this.nodes = new Map(nodes.map(([key, node]) => [key, nodeOf(key, node)]));
  }

  /** The way through the dialogue without a mistake: what is filmed, clip by clip. */
  get path(): ChallengeNode[] {
    const path = new Set<ChallengeNode>();
    let node = this.nodes.get(this.rootKey);
    while (node && !path.has(node)) {
      path.add(node);
      node = this.nodes.get(node.next ?? node.good ?? "");
    }
    return [...path];
  }
}

/** An empty one would name the folder of all downloads. */
const addressOf = (json: unknown) => asText(json) || undefined;

function nodeOf(key: string, json: unknown): ChallengeNode {
  const node = fieldsOf<DialogueClip>(json);
  const [line] = Array.isArray(node.subtitle) ? node.subtitle : [];
  return {
    key,
    videoName: asText(node.video_name) ?? "",
    line: isMap(line) ? Subtitle.fromJson(line) : undefined,
    next: asText(node.next_branch),
    good: firstOf(node.good_branches),
    bad: firstOf(node.bad_branches),
  };
}

function firstOf(branches: unknown): string | undefined {
  const keys = isMap(branches) ? branches["-1"] : undefined;
  return Array.isArray(keys) ? asText(keys[0]) : undefined;
}
