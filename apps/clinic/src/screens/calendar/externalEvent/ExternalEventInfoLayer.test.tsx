/*
 * Opens the layer through openExternalEventInfo, as its callers do, and checks the texts and times
 * that it shows. The cases cover the fallbacks for a missing title or end, an event known from two
 * sources, and the last day of an all-day event. The open event is state outside the component, so
 * it is reset after each test.
 */
import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type {
  ExternalEventItemMeta,
  LocalEventItemMeta,
  RemoteEventItemMeta,
} from '#/records/appointments/block/calendarItem';
import { openTestClinic } from '#test/openTestClinic';
import { externalEventInfo$, forgetCalendarForms, openExternalEventInfo } from '../state/calendarForms';
import { ExternalEventInfoLayer } from './ExternalEventInfoLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  forgetCalendarForms();
  await clinic.close();
});

const remote = { type: 'calendar-event-remote', id: 'fair', title: null, is_all_day: false } as RemoteEventItemMeta;
const local = { type: 'calendar-event-local', title: 'معرض الأجهزة', is_all_day: false } as LocalEventItemMeta;
/**
 * Month 11 is December. The hours are local time, converted to an ISO string in UTC.
 */
const at = (day: number, hours: number) => new Date(2026, 11, day, hours).toISOString();

// The first case has an empty end, so 11:00 comes from the fallback of one hour after 10:00. In
// the hybrid case the remote title is null, so the local one shows.
it.each<[string, ExternalEventItemMeta, string, string, string[]]>([
  ['an event without a name or an end', remote, at(22, 10), '', ['بدون عنوان', 'حدث من Google Calendar']],
  [
    'an event both of the device and of Google',
    { type: 'calendar-event-hybrid', color: null, local, remote },
    at(22, 10),
    at(22, 11),
    ['معرض الأجهزة', 'حدث من تقويم الجهاز وGoogle Calendar'],
  ],
])('shows %s', async (_, meta, startsAt, endsAt, texts) => {
  const user = await clinic.show(<ExternalEventInfoLayer />);
  await act(async () => openExternalEventInfo(meta, startsAt, endsAt));
  for (const text of texts) await screen.findByText(text);
  expect(screen.getByTestId('external-event-time').textContent).toMatch(/10:00.*11:00/);
  await user.click(screen.getByText('حسنًا'));
  await waitFor(() => expect(externalEventInfo$.isOpen.peek()).toBe(false));
});

it('ends an all-day event with its last day, not with the midnight after it', async () => {
  await clinic.show(<ExternalEventInfoLayer />);
  // Runs from midnight to the next midnight, which is exactly one day: 22 must show, and 23 must
  // not.
  await act(async () => openExternalEventInfo({ ...local, is_all_day: true }, at(22, 0), at(23, 0)));
  const time = await screen.findByTestId('external-event-time');
  expect(time.textContent).toMatch(/22/);
  expect(time.textContent).not.toMatch(/23|00/);
});
