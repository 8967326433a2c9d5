/** The category that an entry of the branding means: its id is the name itself, or "group.name". */
export function categoryNameOf(id: string): string {
  return id.indexOf(".") > 0 ? (id.split(".")[1] ?? "") : id;
}
