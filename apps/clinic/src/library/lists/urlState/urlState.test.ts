/*
 * Tests the parsers, `hasActiveFilters` and the restore controller without rendering anything.
 * Each text in the parser table is parsed and written back, so one expected text covers both
 * directions and no instant has to be spelled out. The controller is driven by hand in the order
 * that `useRestoreUrlStateOnFocus` keeps: `onVisit` with the keys on arrival, then `onParams`.
 * What it remembers lives in its module and is cleared before each of its tests.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { clearRememberedUrlState, createRestoreController, getRememberedUrlState } from './createRestoreController';
import { hasActiveFilters } from './hasActiveFilters';
import {
  parseAsDateOnly,
  parseAsDateTime,
  parseAsInteger,
  parseAsNullableUUIDArray,
  parseAsTimeOnly,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
} from './parsers';
import type { UrlParser } from './UrlParser';

const ID = '0b0e7a3c-5d1f-4c6e-9a57-1f2e3d4c5b6a';

const parsers = {
  parseAsDateOnly,
  parseAsDateTime,
  parseAsInteger,
  parseAsNullableUUIDArray,
  parseAsTimeOnly,
  parseAsUUID,
  parseDateOnlyStringAsDateISOString,
};

/** The text as it is written back, or null for one that is refused. */
const through = <Value>({ parse, serialize }: UrlParser<Value>, text: string) => {
  const value = parse(text);
  return value === null ? null : serialize(value);
};

// Date parts beyond their range carry over: in 2024-13-00 month 13 is January 2025, and its day 0
// the last of December 2024. A time alone is refused instead, as 24:00 is. Of the ids, the changed
// one fails for its version digit 0, and the 36 zeros for want of hyphens.
it.each<[keyof typeof parsers, string, string | null]>([
  ['parseAsDateOnly', '2024-02-30', '2024-03-01'],
  ['parseAsDateOnly', '2024-13-00', '2024-12-31'],
  ['parseAsDateOnly', '0024-01-05', '0024-01-05'],
  ['parseAsDateOnly', '2024-2-3', null],
  ['parseAsTimeOnly', '09:30:00', '09:30'],
  ['parseAsTimeOnly', '23:59:59', '23:59:59'],
  ['parseAsTimeOnly', '24:00', null],
  ['parseAsTimeOnly', '9:30', null],
  ['parseAsTimeOnly', '09:60', null],
  ['parseAsDateTime', '2024-05-01T25:00', '2024-05-02T01:00'],
  ['parseAsDateTime', '2024-05-01', null],
  ['parseDateOnlyStringAsDateISOString', '2024-05-01', '2024-05-01'],
  ['parseAsUUID', ID.toUpperCase(), ID],
  ['parseAsUUID', ID.replace('-4c', '-0c'), null],
  ['parseAsUUID', '00000000-0000-0000-0000-000000000000', '00000000-0000-0000-0000-000000000000'],
  ['parseAsUUID', '0'.repeat(36), null],
  ['parseAsNullableUUIDArray', `__empty__,x,${ID}`, `__empty__,${ID}`],
  ['parseAsNullableUUIDArray', '', null],
  ['parseAsNullableUUIDArray', 'x,y', null],
  ['parseAsInteger', '1.5', null],
])('%s reads "%s" as %s', (name, text, expected) => {
  expect(through(parsers[name] as unknown as UrlParser<unknown>, text)).toBe(expected);
});

it.each([
  [{}, false],
  [{ a: null, b: undefined, c: [] }, false],
  [{ a: false }, true],
  [{ a: '' }, true],
])('knows whether %o filters anything', (values, expected) => expect(hasActiveFilters(values)).toBe(expected));

describe('a screen that somebody returns to', () => {
  const options = { storageKey: 'tasks:a', urlKeys: ['status', 'doctor'] };
  beforeEach(clearRememberedUrlState);
  afterEach(() => session$.set(undefined));

  /** Enters the screen at an address and follows what is written into it. */
  const visit = (params: Record<string, string | string[]>, more = {}) => {
    // A new controller for each visit, so what comes back can only stem from the memory they
    // share.
    const controller = createRestoreController({ ...options, ...more });
    controller.onVisit(Object.keys(params));
    const patch = controller.onParams(params);
    // `onParams` returns a patch before it remembers anything; this second call, with the patched
    // address, stores the filters.
    if (patch) controller.onParams({ ...params, ...patch });
    return patch;
  };

  it('has its last filters again', () => {
    const onRemember = vi.fn();
    visit({ status: ['open', 'done'], doctor: 'undefined', other: '1' }, { onRemember });
    expect(onRemember).toHaveBeenCalledWith({ status: 'open' });
    expect(visit({ other: '2' })).toEqual({ status: 'open' });
    expect(getRememberedUrlState(options.storageKey)).toEqual({ status: 'open' });
  });

  // The first two cases find "open" saved but show intent, one by a key of `urlKeys` and one
  // through `isIntentKey`; the third shows none, but has nothing saved under its `storageKey`.
  it.each([
    ['a link with filters of its own', { doctor: 'x' }, {}],
    ['a link in an older form', { old: 'x' }, { isIntentKey: (key: string) => key === 'old' }],
    ['another clinic', {}, { storageKey: 'tasks:b' }],
  ])('is left alone by %s', (_, params, more) => {
    visit({ status: 'open' });
    expect(visit(params as Record<string, string>, more)).toBeNull();
  });

  it('has no filters that another user of the device has left', () => {
    session$.set(makeSession('rana'));
    visit({ status: 'open' });
    session$.set(makeSession('omar'));
    // This visit remembers an empty set under the second user's own key, so the first user's entry
    // is still there below.
    expect(visit({})).toBeNull();
    session$.set(makeSession('rana'));
    expect(visit({})).toEqual({ status: 'open' });
  });
});
