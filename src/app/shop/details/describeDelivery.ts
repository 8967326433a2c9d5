/** How long a product takes to arrive, in words. */
export function describeDelivery(period: qem.portfolio.DeliveryPeriod): string {
  const key = "app.products.details.deliveryTime";
  return period.isSingle()
    ? nuvel.message(`${key}.single`, period.getMinimum())
    : nuvel.message(`${key}.range`, period.getMinimum(), period.getMaximum());
}
