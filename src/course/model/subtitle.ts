import type { FilmLine } from "@/channels/service/course";
import { asEnum, asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

export enum SubtitleType {
  unknown,
  showAndRead,
  onlyShow,
}

/** One line of a teaching video. Times are milliseconds in the video. */
export class Subtitle {
  chinese: string | undefined;
  english: string | undefined;
  start: number | undefined;
  end: number | undefined;
  type: SubtitleType | undefined;
  /** Time to read the line beyond its own length. */
  countdown: number | undefined;
  alternativeEnglish: string | undefined;

  static fromJson(this: void, json: unknown): Subtitle {
    const subtitle = new Subtitle();
    if (!isMap<FilmLine>(json)) return subtitle;
    subtitle.chinese = asText(json.Chinese);
    subtitle.english = asText(json.English);
    subtitle.start = asInt(json.start);
    subtitle.end = asInt(json.end);
    subtitle.type = asEnum(json.type, SubtitleType, SubtitleType.unknown);
    subtitle.countdown = asInt(json.countdown) ?? 0;
    subtitle.alternativeEnglish = asText(json.alternative_english);
    return subtitle;
  }

  toJson(): JsonMap {
    return {
      Chinese: this.chinese,
      English: this.english,
      start: this.start,
      end: this.end,
      type: this.type,
      countdown: this.countdown,
      alternative_english: this.alternativeEnglish,
    };
  }

  equals(other: Subtitle): boolean {
    return (
      this.chinese === other.chinese &&
      this.english === other.english &&
      this.start === other.start &&
      this.end === other.end &&
      this.type === other.type &&
      this.countdown === other.countdown &&
      this.alternativeEnglish === other.alternativeEnglish
    );
  }
}
