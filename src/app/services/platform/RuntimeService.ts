import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** What the current container can do; newer classes inject it by the token `qem.runtime.Runtime`. */
export type Runtime = ReturnType<typeof qem.runtime.Runtime.get>;

GlobalModule.factory("RuntimeService", () => qem.runtime.Runtime.get());
