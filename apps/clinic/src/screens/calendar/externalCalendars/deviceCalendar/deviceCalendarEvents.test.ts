/*
 * Checks how events read from the device are normalised, and that a missing permission or a failed
 * read gives an empty list instead of an error.
 */
import { expect, it, vi } from 'vitest';
import { getDeviceCalendarEvents } from './deviceCalendarEvents';

/**
 * An object here, not 'unsupported', makes the code under test treat the device as supported when
 * it is imported.
 */
const device = vi.hoisted(() => ({ hasPermission: vi.fn(), askForPermission: vi.fn(), readEvents: vi.fn() }));
vi.mock('#/device/deviceCalendar', () => ({ deviceCalendar: device }));

const event = { id: 'class', calendarId: 'own', title: 'درس', notes: null, allDay: false, color: '#00ff00' };
const read = () => getDeviceCalendarEvents(new Date('2026-03-01'), new Date('2026-03-08'));

it('reads dates in any digits, and gives each occurrence of a recurring event its own id', async () => {
  device.hasPermission.mockResolvedValue(true);
  // Covers both forms a date may arrive in, a string in Arabic digits and a Date, under the same
  // event id.
  device.readEvents.mockResolvedValue([
    { ...event, startDate: '٢٠٢٦-٠٣-٠٢T٠٩:٣٠:٠٠.٠٠٠Z', endDate: '٢٠٢٦-٠٣-٠٢T١٠:٠٠:٠٠.٠٠٠Z' },
    { ...event, startDate: new Date('2026-03-03T09:30:00Z'), endDate: new Date('2026-03-03T10:00:00Z') },
  ]);
  const events = await read();
  expect(events).toMatchObject([
    { ...event, id: expect.any(String), startDate: new Date('2026-03-02T09:30:00Z') },
    { startDate: new Date('2026-03-03T09:30:00Z') },
  ]);
  // The start time is part of the id, so starts a day apart give two ids.
  expect(new Set(events.map(({ id }) => id)).size).toBe(2);
});

it('returns no events without permission, or when reading fails', async () => {
  // Drops the call recorded by the test above, which would otherwise fail the check below.
  device.readEvents.mockClear();
  device.hasPermission.mockResolvedValue(false);
  expect(await read()).toEqual([]);
  expect(device.readEvents).not.toHaveBeenCalled();
  device.hasPermission.mockResolvedValue(true);
  device.readEvents.mockRejectedValue(new Error('No such calendar'));
  expect(await read()).toEqual([]);
});
