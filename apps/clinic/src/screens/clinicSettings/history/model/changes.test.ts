/*
 * Checks tables of cases against the pure helpers that classify a column's change, derive the
 * intent of a whole diff, choose a row's title and tidy sentence templates. In each table one
 * array is one case, whose parts fill the test's title and the callback's parameters in order. The
 * expected values mostly pin down which rule wins where several could apply. No case depends on
 * another, so rows can be added or moved freely.
 */
import { describe, expect, it } from 'vitest';
import { changeIntent, classifyFieldChange, hasVisibleDiff, isEmptyValue, prepare, rowTitle } from './changes';

/**
 * Monday's instant is written a second time below as 11:00 at +02:00, to show that equal moments
 * are neither later nor earlier.
 */
const [monday, tuesday] = ['2026-03-02T09:00:00.000Z', '2026-03-03T09:00:00.000Z'];

// Zero, `false`, `{}` and `[null]` are values: only blank text, missing values and arrays of
// length 0 count as empty.
it.each([
  [[null, undefined, '', ' \n', []], true],
  [[0, false, 'a', {}, [null]], false],
])('%j are empty: %s', (values, empty) => {
  expect(values.map(isEmptyValue)).toEqual(values.map(() => empty));
});

describe('one column', () => {
  // Several rows guard the order of the rules. `archived` from true to null is `unarchived` rather
  // than `cleared`, and `roles` from null to `[]` is a list without additions. `cancelled_at`,
  // with two l's, isn't a flag column, so filling it is a plain `set`.
  it.each([
    ['archived_at', null, monday, { kind: 'flagSet', field: 'archived_at', value: monday }],
    ['archived_at', monday, null, { kind: 'flagCleared', field: 'archived_at' }],
    ['archived_at', monday, tuesday, { kind: 'dateLater', before: monday, after: tuesday }],
    ['canceled_at', '', monday, { kind: 'flagSet', field: 'canceled_at', value: monday }],
    ['cancelled_at', null, monday, { kind: 'set', after: monday }],
    ['archived', false, true, { kind: 'archived' }],
    ['archived', true, null, { kind: 'unarchived' }],
    ['archived', false, 'yes', { kind: 'archived' }],
    ['is_default', true, false, { kind: 'disabled' }],
    ['is_default', undefined, true, { kind: 'enabled' }],
    ['roles', ['doctor'], ['doctor', 'owner', 'owner'], { kind: 'list', added: ['owner', 'owner'], removed: [] }],
    ['roles', ['owner', 'doctor'], null, { kind: 'list', added: [], removed: ['owner', 'doctor'] }],
    ['roles', null, [], { kind: 'list', added: [], removed: [] }],
    ['name', ' ', 'تاج', { kind: 'set', after: 'تاج' }],
    ['amount', 0, null, { kind: 'cleared', before: 0 }],
    ['starts_at', tuesday, monday, { kind: 'dateEarlier', before: tuesday, after: monday }],
    ['due_date', '2026-03-02', '2026-03-10', { kind: 'dateLater', before: '2026-03-02', after: '2026-03-10' }],
    ['starts_at', monday, '2026-03-02T11:00:00+02:00', { kind: 'changed' }],
    ['starts_at', 'soon', monday, { kind: 'changed', before: 'soon', after: monday }],
    ['starts_at', 5, 6, { kind: 'changed', before: 5, after: 6 }],
    ['notes', 'ستة أشهر', 'أربعة أشهر', { kind: 'textEdited', before: 'ستة أشهر', after: 'أربعة أشهر' }],
    ['notes', 5, 'أربعة', { kind: 'changed', before: 5, after: 'أربعة' }],
    ['notes', null, 'أربعة', { kind: 'set', after: 'أربعة' }],
    ['name', 'تاج', 'جسر', { kind: 'changed', before: 'تاج', after: 'جسر' }],
    ['name', '', null, { kind: 'changed', before: '', after: null }],
  ])('%s from %j to %j', (field, before, after, change) => {
    // `toMatchObject` ignores extra properties, so a row that expects only `kind: 'changed'` says
    // nothing about `before` and `after`.
    expect(classifyFieldChange(field, before, after)).toMatchObject(change);
  });
});

describe('a whole change', () => {
  const filled = { before: null, after: monday };
  const emptied = { before: monday, after: null };
  // The operation outranks the diff for DELETE only: an INSERT that fills `archived_at` is
  // destructive, not additive.
  it.each([
    ['DELETE', { archived_at: emptied }, 'destructive'],
    ['INSERT', undefined, 'additive'],
    ['INSERT', { archived_at: filled }, 'destructive'],
    ['UPDATE', undefined, 'edit'],
    ['UPDATE', { notes: { before: 'a', after: 'b' } }, 'edit'],
    ['UPDATE', { status: { before: 'scheduled', after: 'cancelled' }, canceled_at: filled }, 'destructive'],
    ['UPDATE', { status: { before: 'cancelled', after: 'scheduled' }, canceled_at: emptied }, 'restorative'],
    ['UPDATE', { status: { before: 'scheduled', after: 'completed' } }, 'edit'],
    ['UPDATE', { name: { before: 'a', after: 'b' }, archived: { before: true, after: false } }, 'restorative'],
    // The first column that says anything decides.
    ['UPDATE', { disabled_at: filled, archived: { before: true, after: false } }, 'destructive'],
    ['UPDATE', { status: null, notes: 5 }, 'edit'],
  ])('%s of %j is %s', (operation, diff, intent) => {
    // The cast lets malformed diffs through, such as `status: null` or `notes: 5`, which must end
    // as an ordinary edit.
    expect(changeIntent(operation, diff as never)).toBe(intent);
  });

  it('is visible when somebody did more than touch the row', () => {
    const change = { before: 1, after: 2 };
    expect(hasVisibleDiff({ diff: { updated_at: change, name: change } })).toBe(true);
    // One hidden column or three make no difference: a single column outside the hidden set is
    // what makes a diff visible.
    expect(hasVisibleDiff({ diff: { updated_at: change, upload_status: change, order_key: change } })).toBe(false);
    expect(hasVisibleDiff({})).toBe(false);
  });
});

// A blank or non-text field is passed over, so `title` wins over `label` here, and it is returned
// trimmed.
it.each([
  [{ name: ' ', title: ' تقويم ', label: 'وسم' }, 'تقويم'],
  [{ name: 5, description: 'وصف' }, 'وصف'],
  [{ amount: 5 }, null],
  [undefined, null],
])('%j is named %s', (snapshot, title) => {
  expect(rowTitle(snapshot)).toBe(title);
});

// The last two rows differ only in `other: null`. Double spaces are collapsed only when some value
// is missing, even if its placeholder isn't in the template.
it.each([
  ['أضاف {actor} معالجة بمبلغ {amount} للمريض {patient}', { amount: null }, 'أضاف {actor} معالجة للمريض {patient}'],
  ['عدّل {actor} السعر: {amount}', { amount: '' }, 'عدّل {actor} السعر'],
  ['عدّل {actor} السعر :{amount}', { amount: undefined }, 'عدّل {actor} السعر'],
  ['أضاف {actor} الخدمة ({name}) أمس', { name: null }, 'أضاف {actor} الخدمة أمس'],
  ['{name} و{name} ثمّ {other}', { name: null, other: 'x' }, 'وثمّ {other}'],
  ['بمبلغ  {amount}', { amount: 0, other: null }, 'بمبلغ {amount}'],
  ['بمبلغ  {amount}', { amount: 0 }, 'بمبلغ  {amount}'],
])('"%s" without what is missing in %j', (template, values, sentence) => {
  expect(prepare(template, values)).toBe(sentence);
});
