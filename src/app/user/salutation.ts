/** The text that stands in a form's list of salutations for none of them. */
export const getNoSalutation = () => nuvel.message("app.user.register.salutations.defaultValue");

/** Forms show the placeholder where the server has no salutation. Changes the record itself. */
export function swapSalutation<Holder extends { salutation: string | null }>(
  holder: Holder,
  fromServer: boolean,
): Holder {
  if (fromServer) holder.salutation ||= getNoSalutation();
  else if (holder.salutation === getNoSalutation()) holder.salutation = null;
  return holder;
}
