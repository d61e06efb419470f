/*
 * Turns the before and after values of audited columns into a `FieldChange`, and a whole diff into
 * one `ChangeIntent`. `changeIntent` walks the columns in the diff's own order; `intentOf` judges
 * each through `classifyFieldChange`, and the first one with an intent ends the walk. Independent
 * helpers pick a row's title, tell whether a diff has a column to show, and remove placeholders
 * without a value from sentences. Column values have unknown types, so they are tested before use.
 */
import {
  type AuditDiff,
  type AuditMetadataV2,
  type AuditValues,
  HIDDEN_DIFF_FIELDS,
} from '@quorvelane/domain/auditEntries';
import { memoize } from '#/utils/memoize';

/** How one column was changed. */
export type FieldChange =
  | { kind: 'flagSet'; field: string; value: unknown }
  | { kind: 'flagCleared'; field: string }
  | { kind: 'archived' | 'unarchived' | 'enabled' | 'disabled' }
  | { kind: 'list'; added: unknown[]; removed: unknown[] }
  | { kind: 'set'; after: unknown }
  | { kind: 'cleared'; before: unknown }
  | { kind: 'dateLater' | 'dateEarlier' | 'changed'; before: unknown; after: unknown }
  | { kind: 'textEdited'; before: string; after: string };

/**
 * `edit` is the fallback for a change that neither removes, restores nor adds.
 */
export type ChangeIntent = 'destructive' | 'restorative' | 'additive' | 'edit';

/** Timestamps that serve as flags: only whether there is one matters. */
export const FLAG_TIMESTAMP_FIELDS = ['archived_at', 'disabled_at', 'canceled_at'];
/** Texts that people edit in part: a diff by words says more than both whole texts. */
export const TEXT_DIFF_FIELDS: ReadonlySet<string> = new Set(['note', 'notes', 'description', 'reason']);
/**
 * The status has two l's but the flag column `canceled_at` has one. Both are matched exactly, so
 * they can't be unified here alone.
 */
export const CANCELLED_STATUS = 'cancelled';
/**
 * The order is the priority: a `name` wins over a `title`.
 */
const TITLE_FIELDS = ['name', 'title', 'label', 'description'];

/**
 * Zero and `false` are values, so an amount that drops to 0 isn't `cleared`.
 */
export const isEmptyValue = (value: unknown): boolean =>
  value === null ||
  value === undefined ||
  (typeof value === 'string' && value.trim() === '') ||
  (Array.isArray(value) && value.length === 0);

/**
 * NaN for anything that isn't a parseable date makes both comparisons in `classifyFieldChange`
 * false.
 */
const instantOf = (value: unknown): number => (typeof value === 'string' ? Date.parse(value) : Number.NaN);

/**
 * Duplicates in `items` are kept: from `['doctor']` to `['doctor', 'owner', 'owner']`, two owners
 * are added. Objects match by identity, not by content.
 */
const lacking = (items: unknown, others: unknown): unknown[] => {
  const known = new Set(Array.isArray(others) ? others : []);
  return Array.isArray(items) ? items.filter((item) => !known.has(item)) : [];
};

/**
 * The order of the checks is part of the result. Booleans and lists come before the general empty
 * checks; otherwise `archived` from true to null would be `cleared`, and a list filled from null
 * would be `set`.
 */
export const classifyFieldChange = (field: string, before: unknown, after: unknown): FieldChange => {
  const [wasEmpty, isEmpty] = [isEmptyValue(before), isEmptyValue(after)];
  // A flag filled on both sides falls through, so a moved `archived_at` becomes `dateLater` or
  // `dateEarlier`.
  if (FLAG_TIMESTAMP_FIELDS.includes(field)) {
    if (wasEmpty && !isEmpty) return { kind: 'flagSet', field, value: after };
    if (!wasEmpty && isEmpty) return { kind: 'flagCleared', field };
  }
  // One boolean side is enough, and the truthiness of `after` decides, so null counts as off.
  if (typeof before === 'boolean' || typeof after === 'boolean') {
    if (field === 'archived') return { kind: after ? 'archived' : 'unarchived' };
    return { kind: after ? 'enabled' : 'disabled' };
  }
  if (Array.isArray(before) || Array.isArray(after)) {
    return { kind: 'list', added: lacking(after, before), removed: lacking(before, after) };
  }
  if (wasEmpty && !isEmpty) return { kind: 'set', after };
  if (!wasEmpty && isEmpty) return { kind: 'cleared', before };
  if (/_(at|date)$/.test(field)) {
    // 09:00Z and 11:00+02:00 differ by 0, which, like NaN, leads on to `changed`.
    const moved = instantOf(after) - instantOf(before);
    if (moved > 0) return { kind: 'dateLater', before, after };
    if (moved < 0) return { kind: 'dateEarlier', before, after };
  }
  if (TEXT_DIFF_FIELDS.has(field) && typeof before === 'string' && typeof after === 'string') {
    return { kind: 'textEdited', before, after };
  }
  return { kind: 'changed', before, after };
};

/**
 * Kinds that are absent here yield undefined, which lets the next column decide.
 */
const INTENT_OF_KIND: Partial<Record<FieldChange['kind'], ChangeIntent>> = {
  flagSet: 'destructive',
  archived: 'destructive',
  flagCleared: 'restorative',
  unarchived: 'restorative',
};

const intentOf = (field: string, before: unknown, after: unknown): ChangeIntent | undefined => {
  // Status is checked first because its classification would be a plain `changed`, which has no
  // intent.
  if (field === 'status' && after === CANCELLED_STATUS) return 'destructive';
  if (field === 'status' && before === CANCELLED_STATUS) return 'restorative';
  return INTENT_OF_KIND[classifyFieldChange(field, before, after).kind];
};

/** Whether a change removes, restores, adds or edits. The first column that removes or restores decides. */
export const changeIntent = (operation: string, diff?: AuditDiff): ChangeIntent => {
  if (operation === 'DELETE') return 'destructive';
  for (const [field, change] of Object.entries(diff ?? {})) {
    const intent = intentOf(field, change?.before, change?.after);
    if (intent) return intent;
  }
  return operation === 'INSERT' ? 'additive' : 'edit';
};

export const rowTitle = (snapshot: AuditValues | null | undefined): string | null => {
  for (const field of TITLE_FIELDS) {
    const value = snapshot?.[field];
    if (typeof value === 'string' && value.trim()) return value.trim();
  }
  return null;
};

export const hasVisibleDiff = ({ diff }: Pick<AuditMetadataV2, 'diff'>): boolean =>
  Object.keys(diff ?? {}).some((field) => !HIDDEN_DIFF_FIELDS.has(field));

/** What is removed for a placeholder without a value: it with its lead-in, with its parentheses, or alone. */
const tracesOf = memoize((name: string) => [
  new RegExp(`\\s*(?:بمبلغ\\s+|:\\s*)\\{${name}\\}`, 'g'),
  new RegExp(`\\s*\\(\\{${name}\\}\\)`, 'g'),
  new RegExp(`\\{${name}\\}\\s*`, 'g'),
]);

/** Removes placeholders without a value from a sentence, with the words that would make no sense without them. */
export const prepare = (template: string, values: Readonly<Record<string, unknown>>): string => {
  let sentence = template;
  for (const [name, value] of Object.entries(values)) {
    // Unlike `isEmptyValue`, this keeps blank text such as `' '`.
    if (value !== null && value !== undefined && value !== '') continue;
    // The bare pattern must run last: run first, it would leave empty parentheses or a lead-in
    // behind.
    for (const trace of tracesOf(name)) sentence = sentence.replace(trace, '');
    sentence = sentence.replace(/\s{2,}/g, ' ').trim();
  }
  return sentence;
};
