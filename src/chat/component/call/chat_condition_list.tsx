/*
 * A strip of conditions of which one is highlighted. The component holds the selected index itself
 * and tells its parent about each accepted choice; conditions that depend on place go through the
 * location permission first.
 */
import type { ReactNode } from "react";
import type { MatchCondition } from "@/chat/model/call_records";
import { Strip } from "@/common/component/strip";
import { yellow } from "@/common/constant/colors";
import { executeWithPermission } from "@/common/util/permission_guards";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ChatConditionListProps {
  isShown: boolean;
  matchConditions: readonly MatchCondition[];
  initialSelectedCondition: MatchCondition | undefined;
  onConditionSelect: (condition: MatchCondition) => void;
}

const nearbyFields = new Set(["same_city", "near_by"]);

/** Whom the learner would like to meet. */
export class ChatConditionList extends State<ChatConditionListProps> {
  private selected = 0;

  protected override initState(): void {
    const { matchConditions, initialSelectedCondition: first } = this.props;
    // The search goes by identity, so an equal copy is not found; its -1 becomes 0 and the first
    // condition is highlighted. This runs once, so a later change of the initial condition has no
    // effect.
    this.selected = Math.max(first ? matchConditions.indexOf(first) : 0, 0);
  }

  private select(index: number, condition: MatchCondition): void {
    // May run long after the tap, when the permission is settled and the strip is perhaps gone;
    // hence the check for mounted. Until then the old choice stays highlighted.
    const choose = () => {
      if (!this.mounted) return;
      this.setState(() => (this.selected = index));
      this.props.onConditionSelect(condition);
    };
    if (nearbyFields.has(condition.field ?? "")) {
      executeWithPermission({ permission: "location", executeCallback: choose });
    } else {
      choose();
    }
  }

  protected build(): ReactNode {
    const { isShown, matchConditions } = this.props;
    // Hidden means rendering nothing while staying mounted, so the choice survives until the strip
    // returns.
    if (!isShown) return null;
    // Five conditions fill the width: on a screen of 375 each takes 343 / 5 = 68.6.
    const width = (this.context.screen.width - 32) / 5;
    return (
      <Strip height={38}>
        {matchConditions.map((condition, index) => {
          const isSelected = index === this.selected;
          return (
            <Tap key={index} width={width} onTap={() => this.select(index, condition)}>
              <Box height={38} align="center">
                <Box
                  height={22}
                  radius={11}
                  padding={{ horizontal: 12 }}
                  color={isSelected ? 0x33ffffff : 0}
                >
                  <Text size={14} color={isSelected ? yellow : 0xccffffff}>
                    {condition.name}
                  </Text>
                </Box>
              </Box>
            </Tap>
          );
        })}
      </Strip>
    );
  }
}
