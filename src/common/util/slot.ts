import { homeShown } from "@/common/util/home_key";
import { Alog } from "@/packages/zr_alog/alog";

/** A service that a higher module offers to a lower one. */
export interface Slot<F extends (...args: never[]) => unknown> {
  /** Answers null, and says so in the log, when nobody offers the service. */
  (...args: Parameters<F>): Promise<Awaited<ReturnType<F>> | null>;
  fill(service: F): void;
}

export function slot<F extends (...args: never[]) => unknown>(name: string): Slot<F> {
  let service: F | undefined;
  const call = async (...args: Parameters<F>): Promise<Awaited<ReturnType<F>> | null> => {
    // The host and the learner do not wait until the services are loaded.
    if (!service) await homeShown.promise;
    if (service) return (await service(...args)) as Awaited<ReturnType<F>>;
    void Alog.warn("slot", `nobody offers ${name}`);
    return null;
  };
  return Object.assign(call, {
    fill: (offered: F) => {
      service = offered;
    },
  });
}
