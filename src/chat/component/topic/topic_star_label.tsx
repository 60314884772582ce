import { Image } from "@/toolkit/image";

interface TopicStarLabelProps {
  star: number | null | undefined;
  dark?: boolean;
}

function tagOf(star: number): string {
  if (star === 6) return "tag3";
  return star === 5 ? "tag2" : "tag1";
}

/** The tag of a topic that the learner has passed, mastered or perfected. */
export function TopicStarLabel({ star, dark = false }: TopicStarLabelProps) {
  if (star == null || star < 2) return null;
  return <Image name={`images/chat/mastery_${tagOf(star)}${dark ? "_dark" : ""}.png`} width={52} />;
}
