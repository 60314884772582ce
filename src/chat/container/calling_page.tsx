import { ConnectingPage } from "@/chat/container/connecting_page";
import { PopScope } from "@/toolkit/route_view";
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
  const goBack = () => {
    stop();
    return false;
  };
  return (
    <PopScope onPop={goBack}>
      <ConnectingPage avatar={avatar} onButtonClick={stop} />
    </PopScope>
  );
}
