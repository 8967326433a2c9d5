import { EventEmitter } from "eventemitter3";
import { bench, describe } from "vitest";
import { Signal } from "@/zirca/Signal";

describe.each([
  ["one handler", 1],
  ["ten handlers", 10],
])("1,000 signals to %s", (_, count) => {
  const total = { sum: 0 };
  const signal = new Signal<number>();
  const emitter = new EventEmitter<{ change: (value: number) => void }>();
  for (let i = 0; i < count; i++) {
    signal.connect((value) => {
      total.sum += value;
    });
    emitter.on("change", (value) => {
      total.sum += value;
    });
  }

  bench("Signal", () => {
    for (let i = 0; i < 1000; i++) signal.emit(i);
  });

  bench("eventemitter3", () => {
    for (let i = 0; i < 1000; i++) emitter.emit("change", i);
  });

  // A signal knows when it last emitted, and reading the clock takes longer than calling a handler.
  let lastEmitted = 0;
  bench("eventemitter3, and the time noted", () => {
    for (let i = 0; i < 1000; i++) {
      lastEmitted = Math.max(Date.now(), lastEmitted + 1);
      emitter.emit("change", i);
    }
  });
});

describe("connecting and disconnecting ten handlers", () => {
  const handlers = Array.from({ length: 10 }, () => () => {});

  bench("Signal", () => {
    const signal = new Signal();
    for (const handler of handlers) signal.connect(handler);
    for (const handler of handlers) signal.disconnect(handler);
  });

  bench("eventemitter3", () => {
    const emitter = new EventEmitter<{ change: () => void }>();
    for (const handler of handlers) emitter.on("change", handler);
    for (const handler of handlers) emitter.off("change", handler);
  });
});
