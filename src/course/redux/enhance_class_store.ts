import { startRecordMiddleware } from "@/course/redux/middleware/enhance_class_middleware";
import { enhanceClassReducer } from "@/course/redux/reduce/enhance_class_reducer";
import { type ClassStart, EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { Store } from "@/packages/kw_redux/store";
import { StoreKey } from "@/packages/kw_redux/store_binding";

export const enhanceClassKey = new StoreKey<EnhanceClassState>("EnhanceClassState");

/** Everything that is known of a lesson while it is taken. */
export function createEnhanceClassStore(start: ClassStart): Store<EnhanceClassState> {
  return new Store(enhanceClassReducer, {
    initialState: EnhanceClassState.initial(start),
    middleware: [startRecordMiddleware],
    distinct: true,
  });
}
