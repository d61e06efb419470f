/*
 * Checks that the calendar shows a doctor's face from a local copy, and that opening it again
 * requests no picture. One appointment, added before the tests, serves both devices. Each run
 * first waits for the sync and the app cache, because its last step opens the calendar while the
 * server is stopped.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { dateText } from './support/dateText.ts';
import { waitForAppCache } from './support/waitForAppCache.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

/** Far from what the demonstration plans. */
const day = new Date();
// `setDate` carries over into later months: 20 January plus 70 gives day 90, which is 31 March in
// a year of 365 days.
day.setDate(day.getDate() + 70);
const at = (hour: number) => new Date(day.getFullYear(), day.getMonth(), day.getDate(), hour).toISOString();

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
  const { organization_id, id } = clinic.memberOf('doctor');
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const patient = clinic.add('patient_profiles', { organization_id, first_name: 'لؤلؤة', ...times });
  clinic.book(patient, at(11), at(12), { assigned_organization_member_id: id });
});
afterAll(() => clinic.close());

/** The kinds of address of the faces that can be seen in the calendar. Members without one have an empty picture. */
const facesIn = async (page: Page) => {
  // An image that hasn't loaded has a `naturalWidth` of 0, so it is left out like an empty
  // picture.
  const faces = await page
    .getByTestId('calendar')
    .locator('img')
    .evaluateAll((images) =>
      (images as HTMLImageElement[])
        .filter(({ naturalWidth }) => naturalWidth > 1)
        .map(({ src }) => new URL(src).protocol),
    );
  // Several faces of one kind become one entry. A single face straight from the server would add a
  // second protocol and fail the comparison.
  return [...new Set(faces)];
};

it.each([
  ['desktop', 'doctor', DESKTOP],
  ['phone', 'owner', PHONE],
] as const)('shows the face of an appointment’s doctor, and downloads no face twice: %s', async (_, member, device) => {
  const page = await clinic.signIn(member, device);
  await Promise.all([waitForFirstSync(page), waitForAppCache(page)]);
  const openCalendar = async () => {
    await page.goto(`/appointments?day=${dateText(day)}`);
    await expect.poll(() => facesIn(page)).toEqual(['blob:']);
  };
  await openCalendar();

  const requests: string[] = [];
  page.on('request', (request) => requests.push(request.url()));
  const requestsForFaces = async () => {
    // Emptied in place, because the listener pushes into this same array. Each attempt of the poll
    // thus judges its own opening.
    requests.length = 0;
    await openCalendar();
    return requests.filter((url) => /objects|images\.sign|downloads\.sign/.test(url));
  };
  // Faces of other colleagues may still be on their way.
  await expect.poll(requestsForFaces).toEqual([]);

  await clinic.server.stop();
  await openCalendar();
  await clinic.server.restart();
  expect(clinic.faults).toEqual([]);
});
