/*
 * Starts the whole app on the demo phone, laid over the full window, and hangs an object of
 * functions on `window` for a script outside to call. One function fills the demo's services with
 * friends and messages and signs in; others switch tabs, push test pages or open a chat or a
 * sheet; `place` reads back how far the thing on screen has moved. The test pages are made of the
 * same list, pager and sheet parts that the app uses, filled with made-up rows. The functions
 * reach the app through the shared `homeKey`, `wordTab` and `pager`, so they find something only
 * once those are on screen.
 */
import type { ReactNode } from "react";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { homeKey } from "@/common/util/home_key";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { openChat } from "@/im/util/open_chat";
import { main } from "@/main";
import { Box, Column, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { Pager } from "@/toolkit/pager";
import { PageRoute } from "@/toolkit/route";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { wordTab } from "@/word/manager/word_tab";
import { startPhone } from "../demo/phone/phone";

/**
 * The end is left out: `numbers(0, 500)` gives 0 to 499.
 */
const numbers = (first: number, end: number) =>
  Array.from({ length: end - first }, (_, index) => first + index);
/**
 * A row's number is also its key, so rows keep their identity when others are put in front of
 * them.
 */
const self = (id: number) => id;
const sentence =
  "Shall we practise ordering coffee tomorrow, or would you rather talk about films? ";

// One for all: the demo phone draws new ones in the page itself.
const avatarUrl = "https://www.mirelo.example/avatar/me.svg";
/**
 * One element for all rows: React skips an element that is the same object as before.
 */
const avatar = <QZCircleAvatar avatarUrl={avatarUrl} radius={24} />;

/** All rows are dark at their left edge, so that one which is missing shows. */
const mark = 0xff202020;

const buildTalk = (id: number) => (
  <Row height={72} gap={12} padding={{ right: 16 }}>
    <Box width={8} height="100%" color={mark} />
    {avatar}
    <Column cross="start">
      <Text size={16}>{`第${id + 1}位朋友`}</Text>
      <Text size={13} color={0xff888888}>
        Shall we practise ordering coffee?
      </Text>
    </Column>
  </Row>
);

/**
 * The length of the text depends on the id alone, so a row has the same height whenever it is
 * built again. Id 3 gives 1 + 21 % 5 = 2 sentences. Ids fall below zero here, and without
 * `Math.abs` id -1 would give 1 - 2 = -1, on which `repeat` throws.
 */
const buildMessage = (id: number) => (
  <Row cross="stretch" gap={12} padding={{ right: 16 }}>
    <Box width={8} color={mark} />
    <Box padding={{ vertical: 8 }}>{avatar}</Box>
    <Box flex={1} padding={{ vertical: 8 }}>
      <Box padding={12} radius={12} color={0xffededed}>
        <Text size={15}>{sentence.repeat(1 + (Math.abs(id * 7) % 5))}</Text>
      </Box>
    </Box>
  </Row>
);

/**
 * Both pager pages use this key, so `place` can ask whichever of them is open.
 */
const pager = new ViewKey<Pager>();

/**
 * The `itemExtent` must stay equal to the height of the rows that `buildTalk` makes, 72 for both.
 */
function Talks() {
  return (
    <ScrollView flex={1}>
      <ListRows items={numbers(0, 500)} keyOf={self} itemExtent={72} itemBuilder={buildTalk} />
    </ScrollView>
  );
}

/** A chat in which older messages come in all the time. */
class Messages extends State {
  /**
   * The lowest id shown. It falls below zero as older messages come in, while the end stays at
   * 5000.
   */
  private first = 0;

  protected override initState(): void {
    // Twenty rows five times a second: after one second `first` is -100 and the list holds 5100
    // rows.
    this.own(Timer.periodic(200, () => this.setState(() => (this.first -= 20))));
  }

  protected build(): ReactNode {
    return (
      <ScrollView fromEnd flex={1}>
        <ListRows items={numbers(this.first, 5000)} keyOf={self} itemBuilder={buildMessage} />
      </ScrollView>
    );
  }
}

/**
 * Index 0 counts as false, so the first page has a colour of its own and the later ones share the
 * other.
 */
const buildEmpty = (index: number) => <Box height="100%" color={index ? 0xffededed : 0xfffde234} />;

/**
 * Functions, so that each opening makes its page anew. The keys are the names that `openPage`
 * takes.
 */
const pages = {
  pager: () => <Pager viewKey={pager} itemCount={2} itemBuilder={buildEmpty} />,
  cards: () => <Pager viewKey={pager} axis="y" itemCount={20} keep={1} itemBuilder={buildEmpty} />,
  talks: () => <Talks />,
  messages: () => <Messages />,
};

const page = (content: ReactNode) => (
  <Column height="100%" cross="stretch" color={0xffffffff}>
    {content}
  </Column>
);

const learner = "12000001";
const friend = "10001";
const [wordsTab, messagesTab] = [1, 3];

/** What the measurements drive. */
const bench = {
  /** Signs in a learner with 500 friends, to one of whom she has written 5000 messages. */
  signIn: async () => {
    // Lets the real service answer and then changes the avatars in its reply, so that the profiles
    // share one picture. It is set up before the login, which comes last and so finds the friends
    // and messages in place.
    phone.respond("POST /qz_user/v1/users", async (_, real) => {
      const reply = await real();
      const { data } = reply.body as { data: { profiles: Record<string, { avatar: string }> } };
      for (const card of Object.values(data.profiles)) card.avatar = avatarUrl;
      return reply;
    });
    await phone.im.befriend(learner, 500);
    await phone.im.fill(learner, friend, 5000);
    await UserAccountManager.instance.oneKeyLogin();
  },
  /** Shows the first cards of a book. */
  showWords: async () => {
    void homeKey.state?.changeSelectedIndex(wordsTab);
    const tab = wordTab.current;
    // Without a word tab on screen, or when its record does not load, no plan is saved.
    if (!tab || !(await tab.loadRecord(tab.currentTag))) return;
    await tab.currentWordManager.plan.save(10, "", { isAutomatic: true });
  },
  showMessages: () => void homeKey.state?.changeSelectedIndex(messagesTab),
  openChat: () => {
    // Looks only among the conversations that the app has loaded by now; if the friend's is not
    // there, nothing opens.
    const all = ConversationListManager.instance.allConversationList.value;
    const chat = all.find(({ conversationId }) => conversationId?.includes(friend));
    if (chat) void openChat(chat);
  },
  openPage: (name: keyof typeof pages) =>
    void homeKey.context?.navigator.push(new PageRoute({ builder: () => page(pages[name]()) })),
  closePage: () => homeKey.context?.navigator.pop(),
  /** Where the list, the pager or the word feed in the middle of the screen stands. */
  place: () => {
    // Half of 390 by 844: the window must have about that size for this point to be in the middle.
    const inMiddle = document.elementFromPoint(195, 422);
    // A scroll position of 0 counts as an answer, since `??` passes on only null and undefined.
    // The pager is asked when no scroll view lies under the point, and the word feed when there is
    // no pager either.
    const place = inMiddle?.closest(".scroll-view")?.scrollTop ?? pager.state?.page;
    return place ?? wordTab.current?.currentWordManager.currentIndex;
  },
  openSheet: () =>
    void showCommonModalBottomSheet({
      context: homeKey.context,
      name: "Bench",
      heightRatio: 0.9,
      fill: true,
      builder: () =>
        page(
          <TopDraggableScrollView>
            <Talks />
          </TopDraggableScrollView>,
        ),
    }),
};

declare global {
  interface Window {
    bench: typeof bench;
  }
}

// Set before the phone has started, so its presence does not mean that the app runs: `signIn`
// throws as long as `phone` has no value.
window.bench = bench;
const phone = await startPhone({ frame: false });
phone.screen.style.cssText = "position: fixed; inset: 0";
document.body.append(phone.screen);
main(phone.screen);
