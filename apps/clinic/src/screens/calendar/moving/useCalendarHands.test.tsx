/*
 * Calls the grid's drag handlers directly, without a grid, and checks what they leave in the
 * database, in `movedItems$` and in the toasts. `open` mounts `Probe`, which hands the current
 * handlers to the tests through `hands` and also mounts the toast. A test stores an item with
 * `visit`, `leave` or `task`, turns its times into a span of columns with `spanOf`, and passes
 * that to `move` or `resize`. The writes go on after the handler returns, so tests wait with
 * `isStored` or `told` before they read. The observables and mocks are shared by all tests, so
 * they are reset around each one.
 */
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type DayAxis, type DayAxisMode, openDaysAxis, spanForDateRange } from '#/components/calendar/dayAxis';
import { toasts$ } from '#/components/toast';
import { timeZone$ } from '#/library/locale/deviceLocale';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import {
  BLOCKED_BLOCK_COLOR,
  type CalendarItemMeta,
  type CalendarItemSpan,
  TASK_BLOCK_COLOR,
} from '#/records/appointments/block/calendarItem';
import { APPOINTMENT_GONE_ERROR } from '#/records/appointments/writes/appointmentGoneError';
import { CHANGED_SINCE_ERROR } from '#/records/schedules/timeChange';
import { openTestClinic } from '#test/openTestClinic';
import { appointmentForm$ } from '../state/calendarForms';
import { usePublishCalendarState } from '../state/usePublishCalendarState';
import { movedItems$ } from './movedItems';
import { TimeChangeToast } from './TimeChangeToast';
import { useCalendarHands } from './useCalendarHands';

/**
 * One bit for each weekday, with Sunday as the lowest. Only bit 5, Friday, is 0, so that day gets
 * no column.
 */
const CLOSED_ON_FRIDAYS = 0b1011111;
const SATURDAY = 6;

/**
 * Read when the module loads, before `beforeEach` overwrites it, so that `afterEach` can put it
 * back.
 */
const DEVICE_ZONE = timeZone$.peek();

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  vi.stubEnv('TZ', 'Asia/Damascus');
  timeZone$.set('Asia/Damascus');
  // Comes after the zone is set, as a time without an offset is read in the local zone. Only
  // `Date` is faked: the timers of `waitFor` and of the toast must keep running. Noon on 9 March
  // puts the 8th in the past and the 10th in the future, which the tests of the status rely on.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-09T12:00') });
  clinic = await openTestClinic();
  viewerMemberId$.set('me');
});
afterEach(async () => {
  await clinic.close();
  toasts$.set([]);
  timeZone$.set(DEVICE_ZONE);
  viewerMemberId$.set(null);
  vi.useRealTimers();
  vi.unstubAllEnvs();
});

/** The week from Saturday 6 March to Thursday, unless another day is given. */
const weekOf = (day = '2027-03-10', mode: DayAxisMode = 'weeks', numColumns = 7) =>
  openDaysAxis({
    originDate: new Date(`${day}T00:00`),
    numColumns,
    openMask: CLOSED_ON_FRIDAYS,
    mode,
    weekStartsOn: SATURDAY,
  }) as DayAxis;

/**
 * The string has no offset, so it means the time in the zone that `TZ` names at the moment of the
 * call.
 */
const iso = (local: string) => new Date(local).toISOString();
/**
 * The inverse of `iso`, to the minute. `toISOString` prints UTC, so the instant is first shifted
 * by the zone's offset: where that is -180 minutes, 07:00 UTC is shifted by three hours and prints
 * as 10:00. Null and undefined pass through, as a task may have no due time.
 */
const local = (instant: string | null | undefined) => {
  if (!instant) return instant;
  const date = new Date(instant);
  return new Date(date.getTime() - date.getTimezoneOffset() * MINUTE_MS).toISOString().slice(0, 16);
};

type Given = { from: string; to: string; doctorId?: string | null; status?: string; isArchived?: boolean };

/**
 * Stores the row and returns the meta that the grid would hold for it. `archived_at` is in the
 * meta alone, so a test of an archived patient depends on what is passed to the handlers, not on
 * the database.
 */
const visit = async ({ from, to, doctorId = 'me', status = 'scheduled', isArchived }: Given) => {
  const row = {
    id: 'visit',
    starts_at: iso(from),
    ends_at: iso(to),
    status,
    assigned_organization_member_id: doctorId,
  };
  await clinic.insert('patient_appointments', row);
  return { ...row, patient_profile: { archived_at: isArchived ? 'then' : null } } satisfies CalendarItemMeta;
};

/**
 * `dates` goes into the stored row only. The meta still has a null `start_date` and a false
 * `is_all_day`, even for leave that is stored as a whole day.
 */
const leave = async ({ from, to }: Given, dates: { start_date?: string; end_date?: string } = {}) => {
  const row = { id: 'leave', starts_at: iso(from), ends_at: iso(to) };
  await clinic.insert('member_blocked_times', { ...row, ...dates, member_id: 'me' });
  return {
    ...row,
    type: 'member-blocked',
    assigned_organization_member_id: 'me',
    assigned_doctor_user_id: null,
    assignee_name: null,
    start_date: null,
    reason: null,
    is_all_day: false,
    color: BLOCKED_BLOCK_COLOR,
  } satisfies CalendarItemMeta;
};

const task = async (dueAt: string) => {
  const row = { id: 'call', due_at: iso(dueAt), assigned_organization_member_id: 'me' };
  await clinic.insert('todos', { ...row, due_is_all_day: 0 });
  return {
    ...row,
    type: 'task',
    description: 'الاتصال بالمخبر',
    notes: null,
    completed_at: null,
    due_date: null,
    due_is_all_day: false,
    assigned_doctor_user_id: null,
    color: TASK_BLOCK_COLOR,
  } satisfies CalendarItemMeta;
};

/**
 * Takes the first row without a filter, so it suits only tests that have a single row in the
 * table.
 */
const timesOf = async (table: 'patient_appointments' | 'member_blocked_times') => {
  const row = await clinic.db.selectFrom(table).select(['starts_at', 'ends_at']).executeTakeFirstOrThrow();
  return [local(row.starts_at), local(row.ends_at)];
};

const refresh = vi.fn(async () => {});
const onPageChange = vi.fn();

/**
 * Replaced on every render of `Probe`. Helpers read it when they are called, so they use the
 * handlers of the latest render and not those of the first.
 */
let hands: ReturnType<typeof useCalendarHands>;
const Probe = ({ axis }: { axis: DayAxis }) => {
  usePublishCalendarState();
  hands = useCalendarHands({ axis, refresh, onPageChange });
  return <TimeChangeToast />;
};

const open = async (axis = weekOf()) => {
  // The mocks outlive a test, so earlier calls and implementations are cleared here. A test that
  // needs its own `refresh` must therefore set it after `open`.
  refresh.mockReset().mockResolvedValue();
  onPageChange.mockReset();
  await clinic.show(<Probe axis={axis} />);
  const spanOf = (meta: CalendarItemMeta, from: string, to: string): CalendarItemSpan => {
    // Has no span for dates that the axis can't show. Throwing here makes a badly chosen date fail
    // at once, not as a puzzling result later.
    const range = spanForDateRange(axis, new Date(from), new Date(to));
    if (!range) throw new Error('It lies on a hidden day');
    return { id: 'id' in meta ? (meta.id ?? 'none') : 'none', ...range, meta };
  };
  // An entry leaves `movedItems$` when its change has been stored and read again, or has failed.
  // It is also empty if no change was begun, so this alone does not prove that something was
  // written.
  const isStored = () => waitFor(() => expect(movedItems$.peek()).toEqual({}));
  return {
    spanOf,
    /** Moves an item by days and minutes, as the grid reports a drop. */
    move: async (span: CalendarItemSpan, days: number, minutes = 0) => {
      // The minutes are added without carrying, so they may be negative or above 59: 10:00 moved
      // by -30 is reported as hour 10, minute -30, and has to come out as 09:30.
      const { start } = span;
      await act(async () =>
        hands.onTimeMove(
          span.id ?? '',
          { day: start.day + days, hours: start.hours, minutes: start.minutes + minutes },
          span,
        ),
      );
    },
    resize: async (span: CalendarItemSpan, edge: 'start' | 'end', minutes: number) => {
      // Only the pulled edge differs from the former span, which is passed as well. Comparing the
      // two starts is how `pullTo` tells which edge was dragged.
      const pulled = { ...span[edge], minutes: span[edge].minutes + minutes };
      await act(async () => hands.onTimeResize(span.id ?? '', { ...span, [edge]: pulled }, span));
    },
    isStored,
  };
};

const march = (times: [string, string]) => times.map((time) => `2027-03-${time}`) as [string, string];

/**
 * `turns` is the one argument expected for `onPageChange`, and leaving it out means that the page
 * must stay. `week` is any day of the page to open.
 */
type Case = {
  is: [string, string];
  by: [days: number, minutes?: number];
  becomes: [string, string];
  turns?: number;
  week?: string;
  zone?: string;
};
/**
 * In the last case the start lies two days before the page's first column, Saturday the 6th.
 * Dropped a day and an hour later, its column is -1; `fromReached` adds the two days and takes 48
 * hours off, which gives Sunday the 7th at 10:00 less 48 hours, so Friday the 5th at 10:00. Hidden
 * days thus count for an item that began before the page, while one that leaves the page skips
 * them: a day before Saturday the 6th is Thursday the 4th. Over the night of the clock change the
 * hours on the clock are kept, though the time elapsed is an hour shorter.
 */
const moves: [string, Case][] = [
  ['keeps its length', { is: ['08T10:00', '08T10:45'], by: [1, -30], becomes: ['09T09:30', '09T10:15'] }],
  ['may go on after midnight', { is: ['08T23:00', '09T00:30'], by: [1, 15], becomes: ['09T23:15', '10T00:45'] }],
  [
    'goes to the page before, past the closed Friday',
    { is: ['06T10:00', '06T11:00'], by: [-1], becomes: ['04T10:00', '04T11:00'], turns: -1 },
  ],
  [
    'goes to the page after, past the closed Friday',
    { is: ['11T10:00', '11T11:00'], by: [1], becomes: ['13T10:00', '13T11:00'], turns: 1 },
  ],
  [
    'stands where it was dropped on a day of 23 hours',
    {
      is: ['25T10:00', '25T11:00'],
      by: [1],
      becomes: ['27T10:00', '27T11:00'],
      turns: 1,
      week: '2027-03-24',
      zone: 'Asia/Hebron',
    },
  ],
  [
    'keeps its hours over a night in which the clocks change',
    {
      is: ['28T09:00', '30T17:00'],
      by: [-2],
      becomes: ['25T09:00', '27T17:00'],
      turns: -1,
      week: '2027-03-28',
      zone: 'Asia/Hebron',
    },
  ],
  [
    'may begin before the page, which then stays',
    { is: ['04T09:00', '08T17:00'], by: [1, 60], becomes: ['05T10:00', '09T18:00'] },
  ],
];

it.each(moves)(
  'an appointment that is moved %s',
  async (_, { is, by, becomes, turns, week, zone = 'Asia/Damascus' }) => {
    // Must come before any date is made, since the axis, the span and the row all read their times
    // in this zone.
    vi.stubEnv('TZ', zone);
    const [from, to] = march(is);
    const { move, spanOf, isStored } = await open(weekOf(week));
    await move(spanOf(await visit({ from, to }), from, to), ...by);
    await isStored();
    expect(await timesOf('patient_appointments')).toEqual(march(becomes));
    // Compares the whole list of calls, so a second turn of the page would fail as well.
    expect(onPageChange.mock.calls).toEqual(turns ? [[turns]] : []);
  },
);

it('turns a completed appointment into a scheduled one when it is moved to the future', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  // Two days on from the 8th is the 10th, past the faked present, where a completed visit makes no
  // sense. The change of status must also leave an event in the name of the viewer.
  await move(spanOf(await visit({ from, to, status: 'completed' }), from, to), 2);
  await isStored();
  expect(await clinic.db.selectFrom('patient_appointments').select('status').execute()).toEqual([
    { status: 'scheduled' },
  ]);
  expect(
    await clinic.db
      .selectFrom('patient_appointment_status_events')
      .select(['from_status', 'to_status', 'changed_by_member_id'])
      .execute(),
  ).toEqual([{ from_status: 'completed', to_status: 'scheduled', changed_by_member_id: 'me' }]);
});

// The row's end is 11:15 by the time of the drag, while the grid still shows 11:00. Pulling the
// end by 30 gives 11:30, counted from what was shown, and pulling the start leaves the colleague's
// 11:15 alone. Pulling the end by -60 would make it 10:00, equal to the start, so nothing is
// written.
it.each<[string, 'start' | 'end', number, [string, string]]>([
  ['its end', 'end', 30, ['08T10:00', '08T11:30']],
  ['its start', 'start', -15, ['08T09:45', '08T11:15']],
  ['no edge where the end would reach the start', 'end', -60, ['08T10:00', '08T11:15']],
])('a resize changes only the dragged edge: %s', async (_, edge, minutes, becomes) => {
  const { resize, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const meta = await visit({ from, to });
  // A colleague has made it longer meanwhile.
  await clinic.db
    .updateTable('patient_appointments')
    .set({ ends_at: iso('2027-03-08T11:15') })
    .execute();
  await resize(spanOf(meta, from, to), edge, minutes);
  await isStored();
  expect(await timesOf('patient_appointments')).toEqual(march(becomes));
});

// Both pages begin on 6 March, two days after the leave does, so its start is never on the page
// and must survive a resize of its end.
it.each<[string, DayAxisMode, number]>([
  ['a week', 'weeks', 7],
  ['three days', 'sliding', 3],
])('resizes and moves the whole of leave that began before a page of %s', async (_, mode, numColumns) => {
  const [from, to] = march(['04T09:00', '07T17:00']);
  const { move, resize, spanOf, isStored } = await open(weekOf('2027-03-06', mode, numColumns));
  const meta = await leave({ from, to });
  await resize(spanOf(meta, from, to), 'end', 60);
  await isStored();
  expect(await timesOf('member_blocked_times')).toEqual(march(['04T09:00', '07T18:00']));
  // The span has the new end, but `meta` is still the row from before the resize, as it would be
  // if the page had not been read again.
  await move(spanOf(meta, from, '2027-03-07T18:00'), 1, 30);
  await isStored();
  expect(await timesOf('member_blocked_times')).toEqual(march(['05T09:30', '08T18:30']));
  // The start is before the first column even after the move. That must not count as dragging the
  // item to the previous page.
  expect(onPageChange).not.toHaveBeenCalled();
});

it('turns a whole day of leave into hours when it is moved among them', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['07T00:00', '07T23:59']);
  // The end date is the day after the leave, so the dates cover 24 hours, although the block is
  // drawn only until 23:59. The moved leave lasts the full 24 hours, from 09:00 to 09:00, and its
  // dates become null because it no longer covers a calendar day.
  const meta = await leave({ from, to }, { start_date: '2027-03-07', end_date: '2027-03-08' });
  await move(spanOf(meta, from, to), 1, 9 * 60);
  await isStored();
  expect(await timesOf('member_blocked_times')).toEqual(march(['08T09:00', '09T09:00']));
  expect(await clinic.db.selectFrom('member_blocked_times').select(['start_date', 'end_date']).execute()).toEqual([
    { start_date: null, end_date: null },
  ]);
});

it('moves a task, but cannot resize it', async () => {
  const { move, resize, spanOf, isStored } = await open();
  const [due] = march(['08T10:00', '08T10:00']);
  // A task has a due time but no length, so its span starts and ends at the same moment.
  const span = spanOf(await task(due), due, due);
  // Must have no effect: the due time expected below is 10:00 plus the four hours of the move
  // alone.
  await resize(span, 'end', 60);
  await move(span, 0, 4 * 60);
  await isStored();
  const stored = await clinic.db.selectFrom('todos').select(['due_at', 'due_date']).executeTakeFirst();
  expect([local(stored?.due_at), stored?.due_date]).toEqual(['2027-03-08T14:00', null]);
  expect(hands.blockRules(span)).toEqual({ isResizable: false });
});

// The last column lists the rights to refuse. It is empty for the archived patient, whose
// appointment stays fixed even for a viewer with every right, since `blockRulesOf` checks that
// before `canEdit`.
it.each<[string, Partial<Given>, string[]]>([
  ["a colleague's appointment without the right to it", { doctorId: 'omar' }, ['non_own_appointments.edit']],
  ["the viewer's appointment without the right to it", {}, ['own_appointments.edit']],
  ["an archived patient's appointment", { isArchived: true }, []],
])('does not move %s, but opens it', async (_, given, refused) => {
  for (const right of refused) clinic.refused.add(right);
  const { move, resize, spanOf } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const span = spanOf(await visit({ from, to, ...given }), from, to);
  await move(span, 1);
  await resize(span, 'end', 30);
  // Without a write there is nothing to wait for, so an untouched `refresh` shows that neither the
  // move nor the resize was begun.
  expect(refresh).not.toHaveBeenCalled();
  expect(await timesOf('patient_appointments')).toEqual([from, to]);
  // Tells the fixed rules from the closed ones: both prevent a drag, but only the closed ones set
  // `isReadOnly`.
  expect(hands.blockRules(span).isReadOnly).toBeUndefined();
  hands.onBlockPress(span);
  expect(appointmentForm$.peek()).toMatchObject({ isOpen: true, appointment: { id: span.id } });
});

it('shows a dropped item at its new place at once, until its row has been read again', async () => {
  const { move, spanOf } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const span = spanOf(await visit({ from, to }), from, to);
  // Holds back each reading until the test resolves it, so that the state between storing and
  // reading again can be checked. Set after `open`, which resets the mock.
  const reads: (() => void)[] = [];
  refresh.mockImplementation(() => new Promise<void>((resolve) => reads.push(resolve)));
  const shown = () => local(movedItems$.peek().visit?.startDate.toISOString());

  await move(span, 1);
  expect(shown()).toBe('2027-03-09T10:00');
  // Dragged on before the first change has come back.
  const moved = spanOf(span.meta ?? {}, '2027-03-09T10:00', '2027-03-09T11:00');
  await move(moved, 0, 60);
  // Both changes must have got as far as their reading, or `reads[1]` would not exist yet and the
  // calls below would do nothing.
  await waitFor(() => expect(reads).toHaveLength(2));
  expect(shown()).toBe('2027-03-09T11:00');
  // The first reading ends while a later drop is shown. Removing the entry now would make the
  // block jump, so it goes only if it is still the one that this change placed.
  await act(async () => reads[0]?.());
  expect(shown()).toBe('2027-03-09T11:00');
  await act(async () => reads[1]?.());
  expect(shown()).toBeUndefined();
  expect(await timesOf('patient_appointments')).toEqual(march(['09T11:00', '09T12:00']));
});

it('undoes a move that could not be stored', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const span = spanOf(await visit({ from, to }), from, to);
  // Deleted after the span was made, so the grid still shows an appointment that the write can no
  // longer find.
  await clinic.db.deleteFrom('patient_appointments').execute();
  await move(span, 1);
  await isStored();
  // The list must match in length too, so a toast that reports the move as done may not appear
  // beside the error.
  expect(toasts$.peek()).toMatchObject([{ text: APPOINTMENT_GONE_ERROR, tone: 'error' }]);
});

/**
 * Expects exactly one toast, not at least one. Without a `timeout`, the default of `waitFor`
 * applies.
 */
const told = async (timeout?: number) => {
  await waitFor(() => expect(toasts$.peek()).toHaveLength(1), { timeout });
  return toasts$.peek()[0];
};

it('shows a move with its conflicts in a toast, and undoes it with the status', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const span = spanOf(await visit({ from, to, status: 'completed' }), from, to);
  // Overlaps the new time, 10:00 to 11:00, by half an hour and has the same doctor, which causes
  // the warning.
  const other = { id: 'other', starts_at: iso('2027-03-10T10:30'), ends_at: iso('2027-03-10T11:30') };
  await clinic.insert('user_organization_associations', { id: 'me', organization_id: 'clinic', user_id: 'me' });
  await clinic.insert('patient_appointments', { ...other, assigned_organization_member_id: 'me' });
  await move(span, 2);
  await isStored();
  const toast = await told();
  expect(toast).toMatchObject({ tone: 'warning', action: { label: 'تراجع' } });
  // The weekday and date are part of the text because the move changed the day. The conflict
  // follows as a sentence of its own.
  expect(toast?.text).toMatch(/^نُقل الموعد إلى الأربعاء 10 .*10:00 ص\. الطبيب لديه موعد آخر في هذا الوقت/);
  await act(async () => toast?.action?.onPress());
  await waitFor(async () =>
    expect(
      await clinic.db
        .selectFrom('patient_appointments')
        .select(['starts_at', 'ends_at', 'status'])
        .where('id', '=', 'visit')
        .execute(),
    ).toEqual([{ starts_at: iso(from), ends_at: iso(to), status: 'completed' }]),
  );
});

it('does not report a move again that was undone before its conflicts were known', async () => {
  // Until the first sync is complete, conflicts can't be judged. The toast then comes after
  // `LONGEST_WAIT_MS` without them, and the change stays in `changes$` to be updated later.
  clinic.changeStatus({ isFirstSyncCompleted: false });
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  await move(spanOf(await visit({ from, to }), from, to), 2);
  await isStored();
  const toast = await told();
  // As when its button is pressed.
  toasts$.set([]);
  await act(async () => toast?.action?.onPress());
  // Conflicts are now known, so the effect in `ChangeReport` runs again. It finds that its toast
  // was shown and is gone, and drops the change.
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  // Passes only if no toast appears for a whole second, which is longer than either delay of the
  // toast.
  await expect(told(1000)).rejects.toThrow();
});

it('shows that the clinic is closed before other conflicts', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['08T10:00', '08T11:00']);
  const span = spanOf(await visit({ from, to }), from, to);
  const other = { id: 'other', starts_at: iso('2027-03-10T10:30'), ends_at: iso('2027-03-10T11:30') };
  await clinic.insert('user_organization_associations', { id: 'me', organization_id: 'clinic', user_id: 'me' });
  await clinic.insert('patient_appointments', { ...other, assigned_organization_member_id: 'me' });
  const closed = { starts_at: iso('2027-03-10T08:00'), ends_at: iso('2027-03-10T18:00') };
  // Has an organization and no member, so it closes the clinic for everyone. It covers the same
  // time as the other appointment, so both conflicts are found and `worstOf` has to order them.
  await clinic.insert('member_blocked_times', { id: 'closure', organization_id: 'clinic', ...closed });
  await move(span, 2);
  await isStored();
  expect((await told())?.text).toMatch(/10:00 ص\. العيادة مغلقة في هذا الوقت\. الطبيب لديه موعد آخر/);
});

it('refuses to undo a resize that a colleague has changed since', async () => {
  const { resize, spanOf, isStored } = await open();
  const [from, to] = march(['10T10:00', '10T11:00']);
  const span = spanOf(await visit({ from, to }), from, to);
  await resize(span, 'end', 30);
  await isStored();
  const toast = await told();
  // A resize names the new range and not just the start, since `part` is not 'all'.
  expect(toast?.text).toMatch(/^عُدّل الموعد: .*10:00.*11:30/);
  await clinic.db
    .updateTable('patient_appointments')
    .set({ starts_at: iso('2027-03-10T09:00') })
    .execute();
  await act(async () => toast?.action?.onPress());
  await waitFor(() => expect(toasts$.peek().map(({ text }) => text)).toContain(CHANGED_SINCE_ERROR));
  expect(await timesOf('patient_appointments')).toEqual(march(['10T09:00', '10T11:30']));
});

it('undoes only the last move of a task, and refuses that if a colleague has changed it since', async () => {
  const { move, spanOf, isStored } = await open();
  const [due, next] = march(['08T10:00', '08T11:00']);
  const meta = await task(due);
  const storedDue = async () => {
    const stored = await clinic.db.selectFrom('todos').select('due_at').executeTakeFirstOrThrow();
    return local(stored.due_at);
  };
  await move(spanOf(meta, due, due), 0, 60);
  // Dragged on before the first change has come back: `meta` is still the former row.
  await move(spanOf(meta, next, next), 0, 60);
  await isStored();
  // The first move may already have shown a toast under the same id, so its presence is not
  // enough: the text must name the time of the second move.
  await waitFor(() => expect(toasts$.peek()[0]?.text).toContain('12:00'));
  const [toast] = toasts$.peek();
  await act(async () => toast?.action?.onPress());
  // Back to 11:00, where the second drag began, and not to the 10:00 that `meta` still holds.
  await waitFor(async () => expect(await storedDue()).toBe(next));

  await clinic.db
    .updateTable('todos')
    .set({ due_at: iso('2027-03-08T09:00') })
    .execute();
  // The same button pressed once more, now that the task is due at 09:00, a time that neither move
  // gave it.
  await act(async () => toast?.action?.onPress());
  await waitFor(() => expect(toasts$.peek().map(({ text }) => text)).toContain(CHANGED_SINCE_ERROR));
  expect(await storedDue()).toBe('2027-03-08T09:00');
});

it('turns hours of leave back into a whole day when the move is undone', async () => {
  const { move, spanOf, isStored } = await open();
  const [from, to] = march(['07T00:00', '07T23:59']);
  const dates = { start_date: '2027-03-07', end_date: '2027-03-08' };
  await move(spanOf(await leave({ from, to }, dates), from, to), 1, 9 * 60);
  await isStored();
  const toast = await told();
  // The meta passed to the move has a null `start_date`, so the dates expected here can't be
  // copied from it.
  await act(async () => toast?.action?.onPress());
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('member_blocked_times').select(['start_date', 'end_date']).execute()).toEqual([
      dates,
    ]),
  );
});
