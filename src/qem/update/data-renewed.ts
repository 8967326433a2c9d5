import { ListenerList } from "@/nuvel/core/listener-list";

/** For those outside this library who keep something that they have read from the offline data. */
export const onDataRenewed = new ListenerList<void>();
