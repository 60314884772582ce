import type { ReactNode } from "react";
import { LoadedView } from "@/common/component/loaded_view";
import { WheelView } from "@/common/component/wheel_view";
import { dark } from "@/common/constant/colors";
import { dayText } from "@/common/util/date_text";
import { Column, Row } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import type { PlanOffer, PlanOffers } from "@/word/util/word_plan_http_utils";

// What a learner fills in for a plan.

interface PlanWheelsProps {
  /** Throws when there is nothing to choose from. */
  load: () => Promise<PlanOffers>;
  countTitle: string;
  columnWidth: number | string;
  /** Told of the proposal, and whenever a wheel has come to rest. */
  onChosen: (offer: PlanOffer) => void;
}

/** New words a day and the days that the book then takes; each wheel takes the other with it. */
export class PlanWheels extends State<PlanWheelsProps> {
  private readonly countWheel = new ViewKey<WheelView>();
  private readonly dayWheel = new ViewKey<WheelView>();

  private async load(): Promise<PlanOffers> {
    const choices = await this.props.load();
    const proposed = choices.offers[choices.first];
    if (proposed && this.mounted) this.props.onChosen(proposed);
    return choices;
  }

  protected build(): ReactNode {
    const { countTitle } = this.props;
    return (
      <LoadedView
        load={() => this.load()}
        build={(offers) => (
          <Row main="evenly">
            {this.buildWheel(offers, "count", countTitle, "个")}
            {this.buildWheel(offers, "days", "完成天数", "天")}
          </Row>
        )}
      />
    );
  }

  private buildWheel(
    { offers, first }: PlanOffers,
    value: "count" | "days",
    title: string,
    unit: string,
  ): ReactNode {
    const [wheel, other] =
      value === "count" ? [this.countWheel, this.dayWheel] : [this.dayWheel, this.countWheel];
    return (
      <Column width={this.props.columnWidth} cross="stretch" gap={15}>
        <Text size={16} color={dark} align="center">
          {title}
        </Text>
        <WheelView
          viewKey={wheel}
          label={title}
          data={offers.map((offer) => String(offer[value]))}
          textRight={unit}
          jump2Index={first}
          height={172}
          fontSize={28}
          loop={false}
          diameterRatio={3}
          perspective={1e-11}
          onSelect={(_, index, offset) => {
            const offer = offers[index];
            if (offer) this.props.onChosen(offer);
            other.state?.scroll2Offset(offset);
          }}
        />
      </Column>
    );
  }
}

/** The day that lies so many days ahead. */
export function finishDay(days: number): string {
  const day = new Date();
  day.setDate(day.getDate() + days);
  return dayText(day);
}
