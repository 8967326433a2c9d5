import { ListenerList } from "@/nuvel/core/listener-list";
import type { ContainerRuntime } from "../core/container-runtime";
import { Runtime } from "../core/runtime";

/** The browser's runtime as far as the catalogue asks it, with a connection that tests switch. */
export function useRuntime(): { setOnline(isOnline: boolean): void } {
  const onlineStateChange = new ListenerList<boolean>();
  let online = true;
  Runtime.RUNTIMES["browser"] = {
    isOnline: () => online,
    onOnlineStateChange: () => onlineStateChange,
  } as Partial<ContainerRuntime> as ContainerRuntime;
  return {
    setOnline(isOnline) {
      online = isOnline;
      onlineStateChange.trigger(isOnline);
    },
  };
}
