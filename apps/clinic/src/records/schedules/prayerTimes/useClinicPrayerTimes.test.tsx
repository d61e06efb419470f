/*
 * Renders the hook for clinics in different places and follows its status through calculation,
 * download, refusal and retry. The database is real, while the server's reply, the published
 * countries and the timeouts are under the tests' control. Each rendered hook writes its latest
 * result into `shown` under a name, where the tests read it, and `select` switches the clinic of
 * the last one rendered.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { onlineManager } from '@tanstack/react-query';
import { act, waitFor } from '@testing-library/react';
import { TRPCClientError } from '@trpc/client';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { openTestClinic } from '#test/openTestClinic';
import { type ClinicPrayerTimes, useClinicPrayerTimes } from './useClinicPrayerTimes';

const query = vi.hoisted(() => vi.fn());
vi.mock('#/library/api/trpc', () => ({ trpc: { prayerTimes: { timetable: { query } } } }));
// Two cities, so that changing from one Turkish clinic to the other also changes the timetable
// that is wanted.
vi.mock('@quorvelane/prayer-times/timetableCountries', () => ({
  PUBLISHED_TIMETABLES: {
    TR: {
      baseUtcOffset: 3,
      cities: [
        { name: 'أنقرة', latitude: 39.93, longitude: 32.86 },
        { name: 'إزمير', latitude: 38.42, longitude: 27.14 },
      ],
    },
  },
}));

const DAY = '053107001230153018001930';
const reply = {
  version: '1',
  months: [31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31].map((days) => DAY.repeat(days)),
  city: { name: 'أنقرة', latitude: 39.93, longitude: 32.86 },
  baseUtcOffset: 3,
};
const refusal = (code: string) => new TRPCClientError('', { result: { error: { data: { code } } as never } });

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  // Fakes timeouts alone, so that pauses between attempts can be skipped. `shouldAdvanceTime` lets
  // them run on with real time as well, so a timeout that no test advances still fires.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  query.mockReset().mockResolvedValue(reply);
  clinic = await openTestClinic();
  // "damascus" has neither time zone nor coordinates and gets both from the presets. "ankara" and
  // "izmir" lie next to the mocked cities 0 and 1. "nowhere" has a country but no city to look up,
  // so its place stays unknown.
  const places = [
    { id: 'damascus', country: 'SY', city: 'دمشق' },
    { id: 'ankara', country: 'TR', timezone: 'Europe/Istanbul', latitude: 39.9, longitude: 32.9 },
    { id: 'izmir', country: 'TR', timezone: 'Europe/Istanbul', latitude: 38.4, longitude: 27.1 },
    { id: 'nowhere', country: 'SY' },
  ];
  for (const place of places)
    await clinic.db
      .insertInto('organizations')
      .values(place as never)
      .execute();
});
// The online state belongs to a manager shared by all tests, so one that went offline would affect
// those after it.
afterEach(async () => {
  vi.useRealTimers();
  onlineManager.setOnline(true);
  await clinic.close();
});

const shown: Record<string, ClinicPrayerTimes> = {};
let select: (id: string) => void;
/**
 * Hands its state setter to the tests, which can then change the clinic while the hook stays
 * mounted and keeps its last failure.
 */
function Shown({ id, name = id }: { id: string; name?: string }) {
  const [organizationId, setOrganizationId] = useState(id);
  select = setOrganizationId;
  return (
    <OrganizationProvider value={{ organizationId } as OrganizationContextValue}>
      <Times name={name} />
    </OrganizationProvider>
  );
}
function Times({ name }: { name: string }) {
  shown[name] = useClinicPrayerTimes();
  return null;
}
/**
 * Inside `act`, so that state changes caused by the timeouts are applied before the test goes on.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

/**
 * This is 12:30 in Istanbul, when dhuhr starts in `DAY`, so the hour from here contains that
 * block.
 */
const NOON = Date.parse('2026-12-24T09:30:00Z');
const kindsAtNoon = (name: string) => shown[name]?.prayerBlocks?.(NOON, NOON + HOUR_MS).map(({ kind }) => kind);

it('calculates the prayers of a clinic in a preset city, and asks no server', async () => {
  await clinic.show(<Shown id="damascus" />);
  await waitFor(() => expect(shown.damascus?.status).toBe('ready'));
  expect(kindsAtNoon('damascus')).toEqual(['dhuhr']);
  expect(shown.damascus?.location).toMatchObject({ country: 'SY', timeZone: 'Asia/Damascus', latitude: 33.5138 });
  expect(query).not.toHaveBeenCalled();
});

it('reports that the place of a clinic is unknown', async () => {
  await clinic.show(<Shown id="nowhere" />);
  await waitFor(() => expect(shown.nowhere?.status).toBe('unknown_location'));
  expect(shown.nowhere).toMatchObject({ location: null, failure: null });
});

it('fetches a timetable once for all who want it', async () => {
  await clinic.show(
    <>
      <Shown id="ankara" name="form" />
      <Shown id="ankara" name="calendar" />
    </>,
  );
  await waitFor(() => expect([shown.form?.status, shown.calendar?.status]).toEqual(['downloading', 'downloading']));
  // The download only writes rows; the status changes once the live query has delivered them,
  // hence the repeated check.
  await waitFor(async () => {
    await clinic.sync();
    expect([shown.form?.status, shown.calendar?.status]).toEqual(['ready', 'ready']);
  });
  expect(kindsAtNoon('form')).toEqual(['dhuhr']);
  expect(query).toHaveBeenCalledTimes(1);
});

it("does not try again after a refusal, except for another clinic's timetable or when the user wants it", async () => {
  query.mockRejectedValue(refusal('NOT_FOUND'));
  await clinic.show(<Shown id="ankara" name="form" />);
  await waitFor(() => expect(shown.form).toMatchObject({ status: 'not_downloaded', failure: { offline: false } }));
  // An hour exceeds the longest pause of ten minutes, so a planned attempt would have run by now.
  await pass(HOUR_MS);
  expect(query).toHaveBeenCalledTimes(1);

  // The stored failure carries the id of Ankara's timetable, so it does not hold back the one for
  // Izmir.
  act(() => select('izmir'));
  await waitFor(() => expect(query).toHaveBeenLastCalledWith({ country: 'TR', cityIndex: 1 }));
  await waitFor(() => expect(shown.form?.status).toBe('not_downloaded'));
  query.mockResolvedValue(reply);
  act(() => shown.form?.failure?.retry());
  await waitFor(async () => {
    await clinic.sync();
    expect(shown.form?.status).toBe('ready');
  });
  // The refusals for Ankara and Izmir, then the retry.
  expect(query).toHaveBeenCalledTimes(3);
});

it('tries again after longer and longer pauses while the server is silent, and at once when the network is back', async () => {
  query.mockRejectedValue(new TRPCClientError('Failed to fetch'));
  onlineManager.setOnline(false);
  await clinic.show(<Shown id="ankara" name="form" />);
  await waitFor(() => expect(shown.form).toMatchObject({ status: 'not_downloaded', failure: { offline: true } }));
  const calls = [];
  // Added up, these are 8, 11, 27 and 32 seconds. The second call comes after a pause of 10
  // seconds and the third after another of 20, so the count rises at 11 and at 32.
  for (const ms of [8000, 3000, 16_000, 5000]) {
    await pass(ms);
    calls.push(query.mock.calls.length);
  }
  expect(calls).toEqual([1, 2, 2, 3]);
  // The next pause would last 40 seconds. No time is advanced here, so the fourth call comes from
  // the network's return alone.
  await act(async () => onlineManager.setOnline(true));
  expect(query).toHaveBeenCalledTimes(4);
});

it('rejects a timetable that lacks days, and does not ask for it again without a pause', async () => {
  query.mockResolvedValue({ ...reply, months: reply.months.slice(1) });
  await clinic.show(<Shown id="ankara" name="form" />);
  await waitFor(async () => {
    await clinic.sync();
    expect(shown.form?.status).toBe('not_downloaded');
  });
  // The eleven months are stored and reach the live query, but the timetable still counts as
  // missing, so the effect does not start over; the failure makes it wait instead.
  expect(query).toHaveBeenCalledTimes(1);
});
