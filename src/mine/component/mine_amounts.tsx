import { grey } from "@/common/constant/colors";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { openPageAfterLogin } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/** What is not known is undefined. */
interface MineAmountsProps {
  likes: number | undefined;
  /** In fen. */
  balance: number | undefined;
  scholarship: number | undefined;
  points: number | undefined;
  hasScholarship: boolean;
  hasPoints: boolean;
  onLikesTap: () => void;
  onMoneyTap: (viewType: BalanceViewType) => void;
}

/** What the learner has. */
export function MineAmounts(props: MineAmountsProps) {
  const { likes, balance, scholarship, points, hasScholarship, hasPoints } = props;
  const { onLikesTap, onMoneyTap } = props;
  const openPoints = () =>
    void openPageAfterLogin(pages.CreditInfoPage({ enterFrom: "mine" }), "mine_tab");
  return (
    <Row padding={{ top: 8, bottom: 20 }}>
      <Amount label="点赞" value={likes} onTap={onLikesTap} />
      <Amount
        label="学习币"
        value={balance && balance / 100}
        onTap={() => onMoneyTap(BalanceViewType.balance)}
      />
      {hasScholarship && (
        <Amount
          label="奖学金"
          value={scholarship && scholarship / 100}
          onTap={() => onMoneyTap(BalanceViewType.scholarship)}
        />
      )}
      {hasPoints && <Amount label="积分" value={points} onTap={openPoints} />}
    </Row>
  );
}

interface AmountProps {
  value: number | undefined;
  label: string;
  onTap: () => void;
}

function Amount({ value, label, onTap }: AmountProps) {
  return (
    <Tap flex={1} onTap={onTap}>
      <Column>
        <Text family="DINCondensed" weight={700} size={28.8}>
          {value?.toFixed(2).replace(/\.00$/, "") ?? "-"}
        </Text>
        <Text size={14.4} color={grey}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
