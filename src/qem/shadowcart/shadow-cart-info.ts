import { register } from "@/nuvel/core/registry";

/** What an external shop reports of a cart that it took over. */
export class ShadowCartInfo {
  static {
    register(this, "qem.shadowcart.ShadowCartInfo");
  }

  baseFee?: number;
  shippingFee?: number;
  paymentFee?: number;
  couponReduction?: number;
  couponCode?: string;
  checksum?: string;
  externalOrderId?: string;
}

export const ShadowCartService = {
  /** The shop reports one value at a time; keys that this client doesn't know leave the record empty. */
  createShadowCartInfo(key: string, value: string | number, couponCode?: string): ShadowCartInfo {
    const info = new ShadowCartInfo();
    switch (key) {
      case "baseFee":
      case "shippingFee":
      case "paymentFee":
        info[key] = Number(value);
        break;
      case "couponReduction":
        info.couponReduction = Number(value);
        if (couponCode) info.couponCode = String(couponCode);
        break;
      case "chkSum":
        info.checksum = String(value);
        break;
      case "orderId":
        info.externalOrderId = String(value);
        break;
    }
    return info;
  },
};
