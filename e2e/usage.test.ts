/*
 * Checks which usage events reach the server from a device that refuses them and from one that
 * agrees. Both sign in, search for a name and then hide the page, which sends what is waiting. The
 * refusing device goes first because all events end up in one store, which must still be empty
 * after it.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { usageEventsOf } from '../apps/server/src/analytics/usageEvents.ts';
import { type Clinic, openClinic, signInOn } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const sentEvents = () => usageEventsOf(clinic.server.services.store).last();

/**
 * Typed into the search and the patient form, then looked for in everything that was sent.
 */
const TYPED = { first: 'زمرّدة', last: 'Quillfeather', note: 'حساسية من البنسلين' };

const editPatient = async (page: Page) => {
  const { rows } = clinic.server.services;
  const [organization] = rows.find('organizations', { name: 'عيادة الياسمين' });
  const [patient] = rows.find('patient_profiles', { organization_id: organization?.id ?? '' });
  await page.goto(`/patients/${patient?.id}`);
  await page.getByTestId('patient-edit').click();
  await page.getByTestId('patient-first-name').fill(TYPED.first);
  await page.getByTestId('patient-last-name').fill(TYPED.last);
  await page.getByTestId('patient-note').fill(TYPED.note);
  await page.getByTestId('patient-form').getByRole('button', { name: 'حفظ' }).click();
  await page.getByTestId('patient-form').waitFor({ state: 'detached' });
};

const search = async (page: Page) => {
  // The second starts before the typing and is awaited after it, which leaves time for the search
  // to be reported.
  const reported = page.waitForTimeout(1000);
  await page.getByRole('searchbox', { name: 'بحث' }).fill(TYPED.last);
  await reported;
};

/** Hides the page, as a change to another tab does: it then sends the waiting events. */
const lookAway = async (page: Page) => {
  await page.evaluate(() => {
    // Sets a property on the document itself, which hides the browser's own getter. Being
    // configurable, it can be defined again on the same page.
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  // An event that was wrongly sent needs time to arrive, or the check for an empty list would pass
  // too early.
  await page.waitForTimeout(500);
};

it('reports nothing about people who refuse it, and never a word about a patient', async () => {
  const refusing = await clinic.openDevice({ timezoneId: 'Asia/Baghdad' });
  await refusing.goto('/auth');
  await refusing.getByTestId('consent-banner-reject').click();
  await signInOn(refusing, 'doctor');
  await search(refusing);
  await lookAway(refusing);
  expect(sentEvents()).toEqual([]);

  const agreeing = await clinic.openDevice({ timezoneId: 'Asia/Baghdad' });
  await agreeing.goto('/auth');
  await agreeing.getByTestId('consent-banner-accept').click();
  await signInOn(agreeing, 'assistant');
  await search(agreeing);
  // This loads the application anew: the waiting events must not be lost.
  await editPatient(agreeing);
  await lookAway(agreeing);
  // Makes sure that the edit was reported at all; without it, the search for the typed words could
  // pass on events that never touched a patient.
  await expect.poll(() => sentEvents().map(({ event }) => event)).toContain('patient:updated');
  const sent = JSON.stringify(sentEvents());
  for (const words of Object.values(TYPED)) expect(sent).not.toContain(words);
  expect(clinic.faults).toEqual([]);
});
