import { dark, yellow } from "@/common/constant/colors";
import { Gender } from "@/common/model/user";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface SelectGenderWidgetProps {
  selectedGender: Gender | undefined;
  onSelected?: ((gender: Gender) => void) | undefined;
}

const genders = [
  { gender: Gender.boy, picture: "man", title: "男生" },
  { gender: Gender.girl, picture: "woman", title: "女生" },
];

export function SelectGenderWidget({ selectedGender, onSelected }: SelectGenderWidgetProps) {
  return (
    <Row width="fit-content" gap={40}>
      {genders.map(({ gender, picture, title }) => {
        const isSelected = gender === selectedGender;
        const look = isSelected ? "selected" : "unselected";
        return (
          <Tap
            key={gender}
            role="radio"
            selected={isSelected}
            onTap={onSelected && (() => onSelected(gender))}
          >
            <Column gap={4}>
              <Box
                width={72}
                height={72}
                radius={36}
                border={isSelected ? { width: 5, color: yellow } : undefined}
                align="center"
              >
                <Image name={`images/chat/${picture}_${look}.png`} width={56} height={56} />
              </Box>
              <Text size={16} weight={400} color={dark}>
                {title}
              </Text>
            </Column>
          </Tap>
        );
      })}
    </Row>
  );
}
