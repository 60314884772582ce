import { ConnectingPage } from "@/chat/container/connecting_page";
import { useViewContext } from "@/toolkit/view_context";

interface CallingPageProps {
  avatar: string | undefined;
  onStop: () => void;
}

/** Calls somebody from a call page that is open already, over it. */
export function CallingPage({ avatar, onStop }: CallingPageProps) {
  const { route } = useViewContext();
  const stop = () => {
    if (!route?.navigator?.routes.includes(route)) return;
    onStop();
    route.close();
  };
  return <ConnectingPage avatar={avatar} onButtonClick={stop} />;
}
