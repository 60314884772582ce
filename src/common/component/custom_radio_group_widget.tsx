import { CustomRadio } from "@/common/component/custom_radio";
import { Row } from "@/toolkit/layout";

interface CustomRadioGroupWidgetProps<T> {
  selectedValue: T | undefined;
  groupValues: readonly T[];
  /** The label of each value. */
  titles: readonly string[];
  onChanged?: ((value: T) => void) | undefined;
  /** The gap between two options. */
  radioPadding?: number;
}

export function CustomRadioGroupWidget<T>(props: CustomRadioGroupWidgetProps<T>) {
  const { selectedValue, groupValues, titles, onChanged, radioPadding = 40 } = props;
  return (
    <div role="radiogroup" style={{ width: "fit-content" }}>
      <Row gap={radioPadding}>
        {groupValues.map((value, index) => (
          <CustomRadio
            key={index}
            value={value}
            selectedValue={selectedValue}
            title={titles[index]}
            onChanged={onChanged}
          />
        ))}
      </Row>
    </div>
  );
}
