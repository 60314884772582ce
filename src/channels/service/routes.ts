import type { CallsRoutes } from "@/channels/service/calls";
import type { ChallengeRoutes } from "@/channels/service/challenge";
import type { ChatPlanRoutes } from "@/channels/service/chat_plan";
import type { CourseRoutes } from "@/channels/service/course";
import type { DeckRoutes } from "@/channels/service/deck";
import type { DialoguesRoutes } from "@/channels/service/dialogues";
import type { FeedbackRoutes } from "@/channels/service/feedback";
import type { GamesRoutes } from "@/channels/service/games";
import type { HeroRoutes } from "@/channels/service/hero";
import type { IdentityRoutes } from "@/channels/service/identity";
import type { ImRoutes } from "@/channels/service/im";
import type { LocationRoutes } from "@/channels/service/location";
import type { PayRoutes } from "@/channels/service/pay";
import type { ProfileRoutes } from "@/channels/service/profile";
import type { RedeemRoutes } from "@/channels/service/redeem";
import type { RtcRoutes } from "@/channels/service/rtc";
import type { SettingsRoutes } from "@/channels/service/settings";
import type { ShareRoutes } from "@/channels/service/share";
import type { ShortVideosRoutes } from "@/channels/service/short_videos";
import type { SpeechRoutes } from "@/channels/service/speech";
import type { StudyRoutes } from "@/channels/service/study";
import type { TopicsRoutes } from "@/channels/service/topics";
import type { UserRoutes } from "@/channels/service/user";
import type { WordListsRoutes } from "@/channels/service/word_lists";
import type { WordsRoutes } from "@/channels/service/words";

/**
 * All that the app asks the service for. "GET /a/:b" stands for all paths that have something in the
 * place of ":b".
 *
 * `args` are the query of a GET, and of a POST a form, or JSON where it says so. Those without a value
 * are not sent. `data` are those of the reply, `beside` stands next to them; a reply without either is
 * only a yes or a no. What the app can do without is optional.
 *
 * Unless something else is said, sums are in fen, times in seconds since the epoch, lengths of time in
 * milliseconds; places count from 0; and where a number says whether, 1 is yes and 0 no.
 */
export interface Routes
  extends
    ProfileRoutes,
    UserRoutes,
    SettingsRoutes,
    ImRoutes,
    CallsRoutes,
    DeckRoutes,
    DialoguesRoutes,
    GamesRoutes,
    TopicsRoutes,
    StudyRoutes,
    ChatPlanRoutes,
    SpeechRoutes,
    CourseRoutes,
    ChallengeRoutes,
    WordsRoutes,
    WordListsRoutes,
    ShortVideosRoutes,
    HeroRoutes,
    PayRoutes,
    RedeemRoutes,
    RtcRoutes,
    IdentityRoutes,
    ShareRoutes,
    FeedbackRoutes,
    LocationRoutes {}
