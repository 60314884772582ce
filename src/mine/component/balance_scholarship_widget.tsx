import { CustomizedButton } from "@/common/component/customized_button";
import { dark, grey } from "@/common/constant/colors";
import { goLatestChallengePage } from "@/course/util/tools";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";

const enterFrom = "red_packet_page";

interface Task {
  icon: string;
  title: string;
  subtitle: string;
  action: string;
  open: () => void;
}

const tasks: Task[] = [
  {
    icon: "images/word_feed/ic_challenge_scholarship.png",
    title: "对话挑战红包",
    subtitle: "完成AI互动课英文对话挑战",
    action: "去挑战",
    open: () => void goLatestChallengePage({ enterFrom }),
  },
];

/** What earns scholarship. */
export function BalanceScholarshipWidget() {
  return (
    <ScrollView height="100%">
      <Box padding={{ horizontal: 15, vertical: 28 }}>
        <Text size={15} weight={600} color={dark}>
          奖学金如何获得？
        </Text>
        <Column cross="stretch" gap={12} padding={{ top: 12 }}>
          {tasks.map((task) => (
            <TaskCard key={task.title} {...task} />
          ))}
        </Column>
      </Box>
    </ScrollView>
  );
}

function TaskCard({ icon, title, subtitle, action, open }: Task) {
  return (
    <Row
      radius={16}
      color={0xffffffff}
      padding={{ left: 15, top: 18, right: 20, bottom: 18 }}
      gap={12}
    >
      <Image name={icon} width={46} height={46} />
      <Column flex={1} cross="start" gap={4}>
        <Text size={16} weight={500} color={dark}>
          {title}
        </Text>
        <Text size={12} color={grey}>
          {subtitle}
        </Text>
      </Column>
      <CustomizedButton.mainYellowStyle
        width={74}
        height={32}
        title={action}
        titleStyle={{ size: 14 }}
        onTap={open}
      />
    </Row>
  );
}
