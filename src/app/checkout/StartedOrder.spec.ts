import { TestBed } from "@angular/core/testing";
import { expect, it, onTestFinished, vi } from "vitest";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { useShop } from "../testing/application";
import { StartedOrder } from "./StartedOrder";

useShop();

it("tells of an order that was paid during a reload, also when the connection fails just then", async () => {
  const alert = vi.fn(async () => true);
  TestBed.configureTestingModule({ providers: [{ provide: ConfirmService, useValue: { alert } }] });
  const load = vi.spyOn(qem.checkout.checkoutService, "loadOrderState");
  load.mockRejectedValueOnce(new Error("offline")).mockResolvedValue({ paid: true, placed: true });
  onTestFinished(() => load.mockRestore());
  const order = TestBed.inject(StartedOrder);
  order.remember({ id: "1001", key: "a" });
  await order.watch();
  expect(alert).not.toHaveBeenCalled();
  window.dispatchEvent(new Event("online"));
  await expect.poll(() => alert.mock.calls.length).toBe(1);
});
