/*
 * Checks how a blocked time passes between its form and its stored columns: the proposed times,
 * whole days around a clock change, validation, and an edit written to a real test database. The
 * cases build moments from local times, so the whole file runs in one fixed time zone.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterAll, expect, it } from 'vitest';
import type { BlockedItemMeta } from '#/records/appointments/block/calendarItem';
import { BLOCKED_TIME_GONE_ERROR, deleteBlockedTime, submitBlockedTime } from '#/records/schedules/blockedTimeWrites';
import { openTestDatabase } from '#test/openTestDatabase';
import {
  blockedTimePrefillForView,
  blockedTimeToFormValues,
  newBlockedTime,
  toSubmission,
  validateBlockedTime,
} from './blockedTimeValues';

const home = process.env.TZ;
// Set before the cases below are built, which use local times.
process.env.TZ = 'Africa/Cairo';
afterAll(() => {
  process.env.TZ = home;
});

/**
 * Months count from zero, as in `Date`: `local(2026, 11, 28, 15)` is 15:00 on 28 December.
 */
const local = (...time: [number, number, number, number?, number?]) => new Date(...time).toISOString();

it.each([
  ['today', new Date(2026, 11, 22), null],
  ['a day that is over', new Date(2026, 11, 20, 23), null],
  ['a later day', new Date(2026, 11, 28, 8), [local(2026, 11, 28, 15), local(2026, 11, 28, 16)]],
])('proposes times for %s', (_, shown, times) => {
  // It is 15:20 on 22 December. A later day takes over the hour but not the minutes, so 15:00 to
  // 16:00 is proposed; a day whose midnight has passed gets null.
  const prefill = blockedTimePrefillForView(shown, new Date(2026, 11, 22, 15, 20));
  expect(prefill && [prefill.startsAt, prefill.endsAt]).toEqual(times);
});

it.each([
  ['24', local(2026, 2, 10, 11), '2026-03-10', '2026-03-11', 24],
  ['25', local(2026, 9, 29, 11), '2026-10-29', '2026-10-30', 25],
  // The clock is put forward at midnight.
  ['23', local(2026, 3, 24, 11), '2026-04-24', '2026-04-25', 23],
])('closes a day of %s hours from its beginning to its end', (_, starts_at, start_date, end_date, hours) => {
  // Without an id in the opened values, every column is returned and not only the changes.
  const { values } = toSubmission({ ...newBlockedTime(null, null), starts_at }, newBlockedTime(null, null), true);
  expect(values).toMatchObject({ start_date, end_date, member_id: null, reason: null });
  const [start, end] = [values.starts_at, values.ends_at].map((moment) => Date.parse(moment ?? ''));
  // A day off ends one millisecond before the next midnight, hence the added 1. On 29 October the
  // clock is put back, which makes 25 hours.
  expect((end ?? 0) + 1 - (start ?? 0)).toBe(hours * HOUR_MS);
  expect(new Date(end ?? 0).getDate()).toBe(new Date(starts_at).getDate());
});

it('refuses a time that ends as it begins', () => {
  const at = local(2026, 2, 10, 9);
  expect(validateBlockedTime({ starts_at: at, ends_at: at })).toEqual({
    ends_at: 'وقت الانتهاء يجب أن يكون بعد وقت البدء',
  });
  expect(validateBlockedTime({ starts_at: at, ends_at: local(2026, 2, 10, 9, 15) })).toEqual({});
});

it('saves only the changes of an edited day off, and keeps its date over time zones', async () => {
  const { db, powersync } = await openTestDatabase();
  // Midnight in Damascus is 23:00 of 9 December in Cairo. Read from `starts_at`, the day off would
  // open a day early; `start_date` keeps it on the 10th.
  const stored = {
    member_id: 'rana',
    // Written in Damascus, an hour ahead of here.
    starts_at: '2026-12-09T21:00:00.000Z',
    ends_at: '2026-12-10T20:59:59.999Z',
    start_date: '2026-12-10',
    end_date: '2026-12-11',
  };
  await submitBlockedTime(db, { id: null, organizationId: 'clinic', values: { ...stored, reason: ' سفر ' } });
  const read = () => db.selectFrom('member_blocked_times').selectAll().executeTakeFirstOrThrow();
  const { id, ...first } = await read();
  expect(first).toMatchObject({ ...stored, reason: 'سفر', organization_id: 'clinic', created_at: first.updated_at });

  const meta = { ...stored, id, assigned_organization_member_id: 'rana', reason: 'سفر', is_all_day: true };
  const opened = blockedTimeToFormValues(meta as unknown as BlockedItemMeta);
  expect(new Date(opened.starts_at).getDate()).toBe(10);
  // A colleague assigns it to somebody else meanwhile.
  await submitBlockedTime(db, { id, organizationId: 'clinic', values: { member_id: 'omar' } });
  // Both sides are computed in the same zone, so the day's columns are equal and only the emptied
  // reason is sent, as null. The moments written in Damascus and the new member stay as they are.
  const submission = toSubmission({ ...opened, reason: '' }, opened, true);
  await submitBlockedTime(db, { ...submission, organizationId: 'clinic' });
  expect(await read()).toMatchObject({ ...stored, member_id: 'omar', reason: null });

  await deleteBlockedTime(db, id);
  // Saving a form whose row was deleted meanwhile has to fail, and not bring the row back.
  await expect(submitBlockedTime(db, { ...submission, organizationId: 'clinic' })).rejects.toThrow(
    BLOCKED_TIME_GONE_ERROR,
  );
  await powersync.close();
});
