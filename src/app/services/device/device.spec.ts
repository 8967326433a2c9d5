import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { Runtime } from "../platform/RuntimeService";
import { DeviceStatusService } from "./DeviceStatusService";
import { QuitAppService } from "./QuitAppService";

const $rootScope = angular.injector(["ng"]).get<angular.IRootScopeService>("$rootScope");
const createScope = () => $rootScope.$new();

function createRuntime() {
  const onlineStates = new nuvel.ListenerList<boolean>();
  const closeRequests = new nuvel.ListenerList<unknown>();
  const state = { online: false };
  const runtime = {
    isOnline: () => state.online,
    onOnlineStateChange: () => onlineStates,
    canQuitApp: () => true,
    quitApp: vi.fn(),
    onCloseRequest: () => closeRequests,
  };
  const setOnline = (online: boolean) => {
    state.online = online;
    onlineStates.trigger(online);
  };
  return { ...runtime, runtime: runtime as unknown as Runtime, setOnline };
}

describe("the device's connection", () => {
  const update = vi.spyOn(qem.core.session, "update");
  let device: ReturnType<typeof createRuntime>;
  let status: DeviceStatusService;

  beforeEach(() => {
    update.mockReset().mockResolvedValue(qem.core.session);
    device = createRuntime();
    status = new DeviceStatusService(device.runtime, $rootScope);
  });

  it("can be waited for, as long as the screen lives", async () => {
    const scope = createScope();
    const endless = status.waitDeviceOnline();
    const abandoned = status.waitDeviceOnline(scope).catch((reason) => reason);
    scope.$destroy();
    device.setOnline(true);
    expect([await endless, await abandoned, await status.waitDeviceOnline()]).toEqual([
      true,
      false,
      true,
    ]);
  });

  it("brings the session up to date each time it returns", () => {
    const screen = { $scope: createScope(), seen: [] as boolean[] };
    status.addOnlineListener(
      function (this: typeof screen, online) {
        this.seen.push(online);
      } as (online: boolean) => void,
      screen,
      screen.$scope,
    );
    device.setOnline(true);
    device.setOnline(false);
    screen.$scope.$destroy();
    device.setOnline(true);
    expect([update.mock.calls.length, screen.seen]).toEqual([2, [true, false]]);
  });
});

describe("a request to close the application", () => {
  let device: ReturnType<typeof createRuntime>;
  let quitting: QuitAppService;
  const confirm = vi.fn();
  const request = async () => {
    device.onCloseRequest().trigger(null);
    await new Promise(requestAnimationFrame);
    return device.quitApp.mock.calls.length;
  };

  beforeEach(() => {
    device = createRuntime();
    quitting = new QuitAppService(device.runtime, { confirm });
  });
  afterEach(() => confirm.mockReset());

  it("is followed at once, or after a question while there is something to lose", async () => {
    expect(await request()).toBe(1);
    quitting.enableGenericQuitConfirm();
    confirm.mockRejectedValueOnce(false).mockResolvedValueOnce(true);
    expect(await request()).toBe(1);
    expect(await request()).toBe(2);
    quitting.disableGenericQuitConfirm();
    expect(await request()).toBe(3);
    expect(confirm).toHaveBeenCalledTimes(2);
  });

  it("is answered by the screen that wants to, until it ends", async () => {
    const scope = createScope();
    const editor = vi.fn();
    const update = vi.fn();
    quitting.setQuitAppListener(update);
    quitting.setQuitAppListener(editor, null, scope);
    quitting.removeQuitAppListener(update);
    expect([await request(), editor.mock.calls.length]).toEqual([0, 1]);
    scope.$destroy();
    expect([await request(), editor.mock.calls.length]).toEqual([1, 1]);
  });
});
