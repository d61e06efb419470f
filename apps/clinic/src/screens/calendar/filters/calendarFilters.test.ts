/*
 * Checks the calendar's filters on their way between the address, the drawer's form and the full
 * set of values. Tables of cases cover reading addresses, the days chosen from them, the highlight
 * of the drawer's button and whether busy times may be hidden. Most cases give only what differs
 * from `defaultFormValues`, so a changed default can alter their outcome.
 */
import { expect, it } from 'vitest';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import {
  type AppointmentFilters,
  appointmentFiltersParsersByUrlKey,
  byUrlKey,
  defaultFormValues,
  filtersFromUrl,
  hidesBusyTimes,
} from './calendarFilters';
import { calendarViewParsers, deriveCalendarConfig } from './calendarView';
import { EMPTY_FORM, fromFormValues, isDrawerFilterActive, toFormValues } from './filtersForm';

/**
 * Contains letters on purpose: one case passes it in upper case and expects it back in lower case.
 */
const ID = '0b0e7a3c-5d1f-4c6e-9a57-1f2e3d4c5b6a';

/**
 * Reads under the names used in the address, then converts them back to the names of the filters.
 */
const read = (address: Record<string, string>) =>
  filtersFromUrl(readUrlValues(appointmentFiltersParsersByUrlKey, address));

// Unreadable values fall back to the defaults, while lists keep their valid entries: `completed,x`
// gives `completed`. `canceled: 'x'` stays true because only the text `false` switches it off.
it.each<[Record<string, string>, Partial<AppointmentFilters>]>([
  [{}, {}],
  [
    { doctor: '__empty__', patient: ID.toUpperCase() },
    { assignedOrganizationMemberIds: [null], patientProfileIds: [ID] },
  ],
  [{ doctor: '', chair: 'x', statuses: 'x', canceled: 'x', tasks: 'x' }, {}],
  [
    { canceled: 'false', statuses: 'completed,x', showCompletedTasks: 'false', taskRole: 'doctor,owner' },
    { includeCanceled: false, statuses: ['completed'], showCompletedTasks: false, taskRoles: ['doctor'] },
  ],
  [
    { blocked: 'none', ownCalendar: 'a,b' },
    { blockedPeriods: ['none'], ownCalendars: ['a', 'b'] },
  ],
])('parses the address %j', (address, filters) => {
  expect(read(address)).toEqual({ ...defaultFormValues, ...filters });
});

it('writes only values that differ from the defaults into the address', () => {
  const written = { ...defaultFormValues, assignedChairIds: [null, ID], taskMine: true, tasks: 'none' as const };
  const address = writeUrlValues(appointmentFiltersParsersByUrlKey, byUrlKey(written));
  // Values equal to their defaults come out as undefined and are dropped, which leaves what the
  // address would really contain.
  const kept = Object.fromEntries(Object.entries(address).filter(([, text]) => text !== undefined));
  expect(kept).toEqual({ chair: `__empty__,${ID}`, taskMine: 'true', tasks: 'none' });
  // Reading the short address back must restore the full filters, which shows that the omitted
  // values are filled in from the defaults.
  expect(read(kept as Record<string, string>)).toEqual(written);
});

// The first number is the count of columns. `day` wins over `week`, and `month` over `week`. The
// malformed `2026-3-5` counts as missing, so `custom` decides.
it.each<[Record<string, string>, [number, string] | null]>([
  [{}, null],
  [{ day: '2026-03-05', week: '2026-04-01' }, [1, '2026-03-05']],
  [{ week: '2026-04-01', month: '2026-05-01' }, [7, '2026-05-01']],
  [{ day: '2026-3-5', custom: '2026-04-01' }, [7, '2026-04-01']],
])('chooses the days for the address %j', (address, expected) => {
  const config = deriveCalendarConfig(readUrlValues(calendarViewParsers, address));
  // The time without a zone makes this midnight in local time; a date alone would be parsed as UTC
  // and could fall on another day.
  expect(config).toEqual(expected && { numColumns: expected[0], originDate: new Date(`${expected[1]}T00:00:00`) });
});

it('applies the values of the drawer, and leaves the filters that it does not edit', () => {
  // These filters differ from the defaults only in values that the drawer does not edit, so they
  // must give the same patch as an empty form.
  expect(fromFormValues(toFormValues({ ...defaultFormValues, tasks: 'none', ownCalendars: ['a'] }))).toEqual(
    fromFormValues(EMPTY_FORM),
  );
  // Given out of order, empty and contradictory on purpose: the statuses are sorted, the empty
  // list becomes null, and `none` displaces the member.
  const applied = fromFormValues({
    statuses: ['cancelled', 'scheduled'],
    assignedChairIds: [],
    blockedPeriods: ['member.a', 'none'],
  });
  expect(applied).toMatchObject({
    statuses: ['scheduled', 'cancelled'],
    assignedChairIds: null,
    blockedPeriods: ['none'],
  });
  // The key itself must be absent, since even an empty list in the patch would overwrite the
  // chosen calendars when merged.
  expect(Object.keys(applied)).not.toContain('ownCalendars');
  expect(fromFormValues({ statuses: null }).statuses).toEqual(defaultFormValues.statuses);
});

// The second case changes four filters that the drawer does not edit, so its button must stay
// plain.
it.each<[Partial<AppointmentFilters>, boolean]>([
  [{}, false],
  [{ tasks: 'none', appointments: 'none', taskMine: true, ownCalendars: ['a'] }, false],
  [{ includeCanceled: false }, true],
  [{ showIncompleteTasks: false }, true],
  [{ statuses: ['scheduled'] }, true],
  [{ blockedPeriods: ['none'] }, true],
])('with the filters %j, highlights the button of the drawer: %s', (filters, isActive) => {
  expect(isDrawerFilterActive({ ...defaultFormValues, ...filters })).toBe(isActive);
});

// Leaving out just the cancelled status hides no busy time, nor does an empty list of patients or
// a choice of doctors. A single chosen status does, as it leaves out others that keep a doctor
// busy.
it.each<[Partial<AppointmentFilters>, boolean]>([
  [{}, false],
  [{ assignedOrganizationMemberIds: ['rana'], patientProfileIds: [], includeCanceled: false, tasks: 'none' }, false],
  [{ statuses: ['scheduled', 'checked_in', 'completed', 'no_show'] }, false],
  [{ statuses: ['checked_in'] }, true],
  [{ appointments: 'none' }, true],
  [{ patientProfileIds: ['samer'] }, true],
  [{ assignedChairIds: [null] }, true],
  [{ blockedPeriods: ['none'] }, true],
])('knows whether %j may hide when a doctor is busy', (filters, hides) => {
  expect(hidesBusyTimes({ ...defaultFormValues, ...filters })).toBe(hides);
});
