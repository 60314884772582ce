import { type PointerEvent, type ReactNode, useEffect, useRef } from "react";
import { PopupWindow } from "@/common/component/popup_window";
import { grey } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

interface LetterIndexProps {
  letters: readonly string[];
  current: string;
  onSelect: (index: number) => void;
}

const itemHeight = 16;
const letterSize = 13;
const beside = 8;
export const letterIndexWidth = letterSize + 2 * beside;
const leastMove = 4;

/** The letters of a long list, to tap and to run a finger over. */
export function LetterIndex({ letters, current, onSelect }: LetterIndexProps) {
  const lastY = useRef<number>(undefined);
  // A finger that is still down when the page goes never lifts for it.
  useEffect(() => PopupWindow.dismiss, []);

  const select = (event: PointerEvent<HTMLElement>, duration: number | null) => {
    const bar = event.currentTarget;
    const place = Math.floor((event.clientY - bar.getBoundingClientRect().top) / itemHeight);
    const index = Math.min(Math.max(place, 0), letters.length - 1);
    const item = bar.children[index];
    if (!item) return;
    onSelect(index);
    const offset = { x: -27, y: -5.5 };
    PopupWindow.showPopupWindow(<Bubble letter={letters[index]} />, item, { offset, duration });
  };
  const start = (event: PointerEvent<HTMLElement>) => {
    event.currentTarget.setPointerCapture(event.pointerId);
    lastY.current = event.clientY;
    select(event, null);
  };
  const move = (event: PointerEvent<HTMLElement>) => {
    if (lastY.current === undefined || Math.abs(event.clientY - lastY.current) <= leastMove) return;
    lastY.current = event.clientY;
    select(event, null);
  };
  const end = () => {
    lastY.current = undefined;
    PopupWindow.dismissIn(500);
  };
  return (
    <div
      aria-hidden
      style={{ touchAction: "none" }}
      onPointerDown={start}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={end}
    >
      {letters.map((letter) => (
        <Letter key={letter} isCurrent={letter === current}>
          {letter}
        </Letter>
      ))}
    </div>
  );
}

function Letter({ isCurrent, children }: { isCurrent: boolean; children: ReactNode }) {
  return (
    <Box height={itemHeight} padding={{ horizontal: beside }} align="center">
      <Box
        width={letterSize}
        height={letterSize}
        radius={letterSize / 2}
        color={isCurrent ? 0xff000000 : undefined}
        align="center"
      >
        <Text size={10} weight={600} lineHeight={1} color={isCurrent ? 0xffffffff : grey}>
          {children}
        </Text>
      </Box>
    </Box>
  );
}

function Bubble({ letter }: { letter: string | undefined }) {
  return (
    <Stack width={30} height={27}>
      <Image name="images/ic_bubble.png" width={30} height={27} fit="cover" />
      <div className="place-center">
        <Text size={10} color={0xffffffff}>
          {letter}
        </Text>
      </div>
    </Stack>
  );
}
