/** Which variants of a branding value apply. */
export interface BrandingVariant {
  readonly platform: string;
  readonly device?: string;
  readonly locale: string;
}

const isRecord = (value: unknown): value is Readonly<Record<string, unknown>> =>
  typeof value === "object" && value !== null;

/**
 * Looks a value up by its path. At every level the key for this platform ("key#osx") wins over the one for
 * this device ("key#phone"), which wins over the plain key; a table by locale then stands for its member.
 * A member counts when it exists, whatever its value: false switches a whole group off. Lengths that are written for a
 * preprocessor, as "rem-calc(10)", come as style sheets take them.
 */
export function lookUpBranding(
  root: unknown,
  path: readonly string[],
  { platform, device, locale }: BrandingVariant,
): unknown {
  let current = root;
  for (const segment of path) {
    if (!current) break;
    if (!isRecord(current)) return undefined;
    const record = current;
    const key = [`${segment}#${platform}`, `${segment}#${device}`, segment].find((name) =>
      Object.hasOwn(record, name),
    );
    if (key === undefined) return undefined;
    current = record[key];
    if (isRecord(current) && Object.hasOwn(current, locale)) current = current[locale];
  }
  return typeof current === "string" ? current.replace(/rem-calc\(([\d.]+)\)/g, "$1px") : current;
}
