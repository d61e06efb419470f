/*
 * Checks that an appointment focused through the shared workspace state is revealed in the
 * calendar even though the current filters hide it. It runs the hook against a test database, with
 * mocks in place of the filter setter and the scrolling.
 */
import { act, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { APPOINTMENT_STATUSES } from '#/records/appointments/appointmentStatus';
import { clearWorkspaceFocus, revealAppointment } from '#/records/treatments/workspace/calendarWorkspace';
import { openTestClinic } from '#test/openTestClinic';
import { defaultFormValues } from '../filters/calendarFilters';
import { useShowItem } from './useShowItem';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  // Toasts and the workspace focus live outside the component, so they would otherwise carry over
  // into another test.
  toasts$.set([]);
  clearWorkspaceFocus();
  await clinic.close();
});

const [setFilters, reveal] = [vi.fn(), vi.fn()];
/**
 * Kept outside the component so that its parts stay the same objects between renders, and the
 * hook's callback does not change with each one.
 */
const narrowing = {
  filters: { ...defaultFormValues, statuses: ['completed' as const] },
  setFilters,
  itemsFilter: {} as Parameters<typeof useShowItem>[0]['narrowing']['itemsFilter'],
};
function Calendar() {
  useShowItem({ narrowing, reveal });
  return null;
}

it('shows an appointment that was pressed elsewhere, also if a filter hides it', async () => {
  const date = new Date(2027, 0, 13, 10);
  const times = { starts_at: date.toISOString(), ends_at: new Date(2027, 0, 13, 11).toISOString() };
  await clinic.insert('patient_appointments', { id: 'visit', status: 'scheduled', ...times });
  await clinic.show(<Calendar />);
  act(() => revealAppointment('visit', date));
  await waitFor(() => expect(reveal).toHaveBeenCalledWith({ key: 'visit', date, isAllDay: false }));
  expect(setFilters).toHaveBeenCalledWith({ statuses: [...APPOINTMENT_STATUSES] });
  // The hook clears the focus once it has taken it, so later renders must not reveal the
  // appointment again.
  expect(reveal).toHaveBeenCalledOnce();
});
