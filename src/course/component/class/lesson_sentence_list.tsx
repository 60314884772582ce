import { createRef, type ReactNode } from "react";
import type { Subtitle } from "@/course/model/subtitle";
import { assetAddress } from "@/toolkit/assets";
import { Column } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

const width = 104;
const gap = 10;
const edge = 16;
const grounds = 9;
const highlight = 0xfffcdf28;

interface LessonSentenceListProps {
  sentences: readonly Subtitle[];
  currentIndex: number;
  onTap: (index: number) => void;
}

/** The sentences of a lesson side by side, the current one in the middle. */
export class LessonSentenceList extends State<LessonSentenceListProps> {
  private readonly strip = createRef<HTMLDivElement>();

  override componentDidMount(): void {
    super.componentDidMount();
    this.scroll("instant");
  }

  override componentDidUpdate(old: LessonSentenceListProps): void {
    if (old.currentIndex !== this.props.currentIndex) this.scroll("smooth");
  }

  private scroll(behavior: ScrollBehavior): void {
    const { currentIndex } = this.props;
    const middle = (this.context.screen.width - width) / 2;
    const left = (width + gap) * currentIndex + edge - middle;
    this.strip.current?.scrollTo({ left, behavior });
  }

  protected build(): ReactNode {
    const { sentences, currentIndex, onTap } = this.props;
    return (
      <div ref={this.strip} className="sentence-strip">
        {sentences.map(({ chinese }, index) => {
          const isCurrent = index === currentIndex;
          const color = isCurrent ? highlight : 0x99ffffff;
          const picture = `images/class/ic_sentence_list_bg_${(index % grounds) + 1}.png`;
          return (
            <Tap
              key={index}
              width={width}
              height={58}
              radius={4}
              border={{ width: isCurrent ? 2 : 1, color }}
              background={`url("${assetAddress(picture)}")`}
              onTap={() => onTap(index)}
            >
              <Column
                height="100%"
                main="center"
                cross="stretch"
                gap={4}
                padding={{ horizontal: 6 }}
              >
                <Text family="DINAlternate" size={14} weight={600} color={color}>
                  {`${index + 1}/${sentences.length}`}
                </Text>
                <Text size={12} color={0xffffffff} maxLines={1}>
                  {chinese}
                </Text>
              </Column>
            </Tap>
          );
        })}
      </div>
    );
  }
}
