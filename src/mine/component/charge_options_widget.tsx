/*
 * Lays the products out as radio-like tiles and reports the index of the tapped one. It keeps no
 * choice itself: the parent has to pass the new selectedIndex back for the highlight to move.
 */
import { dark, grey, pale, yellow } from "@/common/constant/colors";
import { yuan } from "@/common/util/number_text";
import type { Product } from "@/pay/model/product";
import { currencyUnit } from "@/pay/util/currency_unit";
import { Column } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/mine/component/charge_options_widget.css";

interface ChargeOptionsWidgetProps {
  products: readonly Product[];
  /**
   * A position in products, not an id, so it has to be reconsidered if the list changes. An index
   * outside the list highlights nothing.
   */
  selectedIndex: number;
  selectedIndexChanged: (index: number) => void;
}

/** The top-ups on offer, of which one is chosen. */
export function ChargeOptionsWidget(props: ChargeOptionsWidgetProps) {
  const { products, selectedIndex, selectedIndexChanged } = props;
  return (
    <div className="charge-options">
      {products.map(({ id, amount = 0, price = 0 }, index) => {
        // The tile's large text is the amount divided by 100 and cut, not rounded: 650 and 699
        // both show 6 before the unit. A missing amount or price counts as 0.
        const isSelected = index === selectedIndex;
        return (
          <Tap
            key={id ?? index}
            role="radio"
            selected={isSelected}
            radius={8}
            color={isSelected ? 0xfffffbe0 : 0xffffffff}
            border={isSelected ? { width: 2, color: yellow } : { width: 1, color: pale }}
            onTap={() => selectedIndexChanged(index)}
          >
            <Column height="100%" main="center">
              <Text size={17} weight={600} color={dark}>
                {Math.trunc(amount / 100) + currencyUnit()}
              </Text>
              <Text size={12} color={grey}>
                {`¥${yuan(price)}`}
              </Text>
            </Column>
          </Tap>
        );
      })}
    </div>
  );
}
