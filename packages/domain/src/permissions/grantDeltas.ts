import { permissionKey } from './registry.ts';

export type GrantDeltas = { added: string[]; removed: string[] };
export type PermissionOverride = { on: string | null; action: string | null; effect: string | null };

/** The texts of all permissions that the overrides add to the defaults, and of those that they remove. */
export const listGrantDeltas = (
  defaults: ReadonlySet<string>,
  overrides: readonly PermissionOverride[],
  labelOf: (on: string, action: string) => string,
): GrantDeltas => {
  const labelsWhere = (effect: string, isDefault: boolean) =>
    overrides.flatMap(({ on, action, effect: given }) =>
      on && action && given === effect && defaults.has(permissionKey({ on, action })) === isDefault
        ? [labelOf(on, action)]
        : [],
    );
  return { added: labelsWhere('allow', false), removed: labelsWhere('deny', true) };
};

type CountPhrases = { one: string; two: string; few: string; other: string };

/** In Arabic, one and two are words of their own, without a number. */
const countPhrase = (phrases: CountPhrases) => (count: number, locale: string) => {
  if (count === 1) return phrases.one;
  if (count === 2) return phrases.two;
  // Unlike a formatter of our own, browsers keep the one behind this: lists write many counts.
  const number = count.toLocaleString(locale);
  return `${number} ${count >= 3 && count <= 10 ? phrases.few : phrases.other}`;
};

export const pluralizeExtraGrants = countPhrase({
  one: 'صلاحيّة إضافيّة ممنوحة',
  two: 'صلاحيّتان إضافيّتان ممنوحتان',
  few: 'صلاحيّات إضافيّة ممنوحة',
  other: 'صلاحيّة إضافيّة ممنوحة',
});

export const pluralizeRemovedDefaults = countPhrase({
  one: 'صلاحيّة افتراضيّة محذوفة',
  two: 'صلاحيّتان افتراضيّتان محذوفتان',
  few: 'صلاحيّات افتراضيّة محذوفة',
  other: 'صلاحيّة افتراضيّة محذوفة',
});
