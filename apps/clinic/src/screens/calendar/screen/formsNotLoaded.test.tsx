/*
 * Renders the whole calendar while the code of its forms can't be loaded, then asks for two
 * different layers. Each request must end in a message and a closed state, or the layer could
 * appear unasked after a later load.
 */
import { act, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { closedVisits$, showClosedVisits } from '../closedVisits/closedVisits';
import { appointmentForm$, openAppointmentForm } from '../state/calendarForms';
import { Calendar } from './Calendar';

// Vitest moves this above the imports, so the calendar's dynamic import of the forms already meets
// the rejection.
vi.mock('./CalendarForms', () => Promise.reject(new Error('No network')));

it('tells whoever opens a layer over the calendar that it can’t be loaded, and opens none later by itself', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  // Gives every element a measured size, so the calendar has a width from which to count its
  // columns.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, 0, 1200, 800));
  Object.assign(Element.prototype, { scroll: () => {} });
  const clinic = await openTestClinic();
  await clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <EmbeddedAddress>
        <Calendar />
      </EmbeddedAddress>
    </UserProvider>,
  );
  const expectRefusal = async () => {
    await waitFor(() => expect(toasts$.peek()).toMatchObject([{ text: expect.stringContaining('تعذّر التحميل') }]));
    // Emptied so that the second check can't pass on the first one's message.
    act(() => toasts$.set([]));
  };
  act(() => openAppointmentForm({}));
  await expectRefusal();
  expect(appointmentForm$.isOpen.peek()).toBe(false);
  act(() => showClosedVisits([{ id: 'visit', startsAt: null, awayId: null }]));
  await expectRefusal();
  expect(closedVisits$.isOpen.peek()).toBe(false);
  await clinic.close();
});
