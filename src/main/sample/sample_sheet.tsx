import { type ReactNode, useLayoutEffect, useRef } from "react";
import type { AnimationController } from "@/toolkit/animation";
import { recogniseDrags } from "@/toolkit/drag";
import { Column } from "@/toolkit/layout";
import { PopupRoute, type RouteKind } from "@/toolkit/route";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";

/** A panel that a finger can pull down. */
export class SampleSheetRoute extends PopupRoute {
  override readonly kind: RouteKind = "sheet";

  constructor() {
    super({ builder: () => <Sheet animation={this.animation} close={() => this.close()} /> });
  }

  protected override get position(): AnimationController {
    return this.animation;
  }
}

interface SheetProps {
  animation: AnimationController;
  close: () => void;
}

function Sheet({ animation, close }: SheetProps): ReactNode {
  const { screen } = useViewContext();
  const surface = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = surface.current;
    if (!element) return;
    element.style.touchAction = "none";
    return recogniseDrags(element, {
      axis: "y",
      onUpdate: (delta) => (animation.value -= delta / element.clientHeight),
      onEnd: (velocity) => {
        if (velocity > 700 || animation.value < 0.5) close();
        else void animation.forward();
      },
    });
  }, [animation, close]);
  return (
    <Column
      ref={surface}
      width={screen.width}
      height={screen.height * 0.5625}
      color={0xffffffff}
      radius={[16, 16, 0, 0]}
      padding={24}
    >
      <Text size={16}>往下拉，面板就会收起</Text>
    </Column>
  );
}
