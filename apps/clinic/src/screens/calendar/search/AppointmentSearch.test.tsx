/*
 * Runs the calendar's search against a test clinic with its own database, from opening the field
 * to choosing a result. Each test starts with a cancelled appointment three days ago, one three
 * days ahead and a completed task due today, all of which match the same name. Results are looked
 * up by test IDs made from their keys, where a task's key has the prefix "task-". The searches are
 * asynchronous, so results are awaited before anything is asserted or pressed.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { act, screen, waitFor } from '@testing-library/react';
import { addDays, startOfToday, subDays } from 'date-fns';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ViewportProvider } from '#/components/viewport';
import { createListIndexes } from '#/library/data/createListIndexes';
import { configureFts } from '#/library/data/search/configureFts';
import { startHotkeys } from '#/library/hotkeys/hotkeyManager';
import { HIDDEN_PATIENT_LABEL } from '#/records/appointments/block/calendarItem';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { AppointmentSearch } from './AppointmentSearch';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
let endHotkeys: (() => void) | undefined;
/**
 * Makes an appointment of one hour that begins at the given moment; for a start of day, from 12 to
 * 1 at night.
 */
const on = (day: Date) => ({
  starts_at: day.toISOString(),
  ends_at: new Date(+day + HOUR_MS).toISOString(),
});

beforeEach(async () => {
  endHotkeys = startHotkeys() ?? undefined;
  clinic = await openTestClinic();
  await createListIndexes(clinic.powersync);
  await configureFts(clinic);
  const here = { organization_id: 'clinic' };
  await clinic.insert('patient_profiles', { id: 'huda', first_name: 'هدى', ...here });
  await clinic.insert(
    'patient_appointments',
    { id: 'last', patient_profile_id: 'huda', canceled_at: 'then', ...on(subDays(startOfToday(), 3)) },
    { id: 'next', patient_profile_id: 'huda', ...on(addDays(startOfToday(), 3)) },
  );
  // The task has no patient, so it can be found only by the name in its own text. Being due today,
  // it fills the group between the past and the coming appointment.
  await clinic.insert('todos', {
    id: 'call',
    description: 'الاتصال بهدى',
    notes: 'هدى',
    due_at: startOfToday().toISOString(),
    completed_at: 'then',
    ...here,
  });
});
// The hotkeys end with each test, so that those of one don't act in the next.
afterEach(async () => {
  endHotkeys?.();
  await clinic.close();
});

const result = (key: string) => screen.getByTestId(`appointment-search-result-${key}`);

it('groups results by time, and closes once one is chosen', async () => {
  const onSelect = vi.fn();
  const user = await clinic.show(<AppointmentSearch variant="box" onSelect={onSelect} />);
  await user.keyboard('/');
  const field = await screen.findByTestId('appointments-search-input');
  await waitFor(() => expect(document.activeElement).toBe(field));
  // The slash at the end is also a hotkey. While the search is open it has to reach the field as
  // text, and the name must still be found with it.
  await user.keyboard('هدى/');
  await waitFor(() => result('next'));
  expect((field as HTMLInputElement).value).toBe('هدى/');
  // One heading for each of the three groups: today, upcoming and past.
  expect(screen.getAllByRole('heading').map(({ textContent }) => textContent)).toEqual(
    expect.arrayContaining(['اليوم', 'القادمة', 'السابقة']),
  );
  expect(result('task-call').dataset.completed).toBe('true');
  expect(result('last').dataset.cancelled).toBe('true');
  expect(result('next').dataset.cancelled).toBeUndefined();
  await act(async () => result('next').click());
  // The whole row is handed over, not just its key, so the caller can read the patient from it.
  expect(onSelect).toHaveBeenCalledWith(expect.objectContaining({ key: 'next', patient_profile_id: 'huda' }));
  await waitFor(() => expect(screen.queryByTestId('appointments-search-input')).toBeNull());
});

it('chooses the first result by Enter in the field, but not on the button that empties it', async () => {
  const onSelect = vi.fn();
  const user = await clinic.show(<AppointmentSearch onSelect={onSelect} />);
  await user.click(screen.getByTestId('appointments-search-trigger'));
  const field = await screen.findByTestId<HTMLInputElement>('appointments-search-input');
  await user.type(field, 'هدى');
  await waitFor(() => result('next'));
  // Focus moves to the button inside the same wrapper that listens for Enter. The key must empty
  // the field there and not choose the result that is still listed.
  act(() => screen.getByTestId('appointments-search-input-clear').focus());
  await user.keyboard('{Enter}');
  await waitFor(() => expect(field.value).toBe(''));
  expect(onSelect).not.toHaveBeenCalled();
  // The same key in the field itself now chooses a result, once.
  await user.type(field, 'هدى');
  await waitFor(() => result('next'));
  await user.keyboard('{Enter}');
  expect(onSelect).toHaveBeenCalledOnce();
});

it('shows short results on a phone', async () => {
  const user = await clinic.show(
    <ViewportProvider width={390} height={844}>
      <AppointmentSearch onSelect={() => {}} />
    </ViewportProvider>,
  );
  await user.click(screen.getByTestId('appointments-search-trigger'));
  await user.type(await screen.findByTestId('appointments-search-input'), 'هدى');
  await waitFor(() => result('next'));
  // The result for phones has no icons, which tells it from the wider one.
  expect(result('next').querySelector('svg')).toBeNull();
  // The name is followed directly by the weekday, the day of the month and the time, which is
  // midnight because the appointment starts with its day.
  expect(result('next').textContent).toMatch(/^هدى\S+ \d+ .*، 12:00 ص$/);
  expect(result('last').dataset.cancelled).toBe('true');
});

it('calls a patient on a phone hidden only once all patients have arrived', async () => {
  // Set before the search is shown, so that it begins while data is still arriving.
  clinic.currentStatus.isFirstSyncCompleted = false;
  await addMember(clinic.db, { id: 'rana' });
  // No profile is inserted for this patient, so the name stays missing throughout. The appointment
  // can be found by its notes, which are written with a doubling mark that the typed word lacks.
  const visit = { id: 'early', patient_profile_id: 'omar', assigned_organization_member_id: 'rana', notes: 'حسّاسية' };
  await clinic.insert('patient_appointments', { ...visit, ...on(addDays(startOfToday(), 1)) });
  const user = await clinic.show(
    <ViewportProvider width={390} height={844}>
      <AppointmentSearch onSelect={() => {}} />
    </ViewportProvider>,
  );
  await user.click(screen.getByTestId('appointments-search-trigger'));
  await user.type(await screen.findByTestId('appointments-search-input'), 'حساسية');
  await screen.findByText('لم يصل الاسم بعد');
  // The same missing name now has another meaning: everything has arrived, so the patient must be
  // hidden from this user. The text has to change without a new search.
  act(() => clinic.changeStatus({ isFirstSyncCompleted: true }));
  await screen.findByText(HIDDEN_PATIENT_LABEL);
});

it('ignores its hotkeys where they are disabled', async () => {
  const user = await clinic.show(<AppointmentSearch onSelect={() => {}} hotkeysEnabled={false} />);
  await user.keyboard('/');
  expect(screen.queryByTestId('appointments-search-input')).toBeNull();
});

// This text is the last case of the panel's empty states, so seeing it also shows that the search
// has ended without an error and that the data is synced.
it('says that nothing was found', async () => {
  const user = await clinic.show(<AppointmentSearch onSelect={() => {}} />);
  await user.click(screen.getByTestId('appointments-search-trigger'));
  await user.type(await screen.findByTestId('appointments-search-input'), 'ططط');
  await screen.findByText('لا نتائج مطابقة');
});
