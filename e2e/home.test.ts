/*
 * Drives the dashboard tab in a browser against a clinic server that is opened once for both
 * tests. The setup puts one patient into each of two organizations that the owner belongs to, so
 * the name in a panel tells which clinic's data it read. The first test switches clinics as the
 * owner. The second takes rights from the assistant bit by bit while the page stays open, and
 * doesn't give them back, so a later test would start with these denials.
 */
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';

let clinic: Clinic;
let rana: Page;

const now = new Date();
/**
 * 1,800,000 ms are half an hour, so the appointment starts at the moment of the run and ends 30
 * minutes later.
 */
const soon = new Date(now.getTime() + 1_800_000).toISOString();
const times = { created_at: now.toISOString(), updated_at: now.toISOString() };

/** Adds a patient who comes now, and has owed money since yesterday. */
const addPatient = (organization_id: string, first_name: string) => {
  // Kept as an object with just this key, so that it can be spread into the treatment and the
  // transaction below.
  const patient = { patient_profile_id: clinic.add('patient_profiles', { organization_id, first_name, ...times }) };
  const treatment_id = clinic.add('treatments', { ...patient, amount: 700, currency: 'USD', ...times });
  clinic.book(patient.patient_profile_id, times.created_at, soon, { treatment_id });
  const charge = { kind: 'paid_by_patient_to_organization', amount: 350, currency: 'USD' };
  const due_at = new Date(now.getTime() - DAY_MS).toISOString();
  clinic.add('transactions', { organization_id, ...patient, treatment_id, ...charge, due_at, ...times });
};

beforeAll(async () => {
  clinic = await openClinic();
  const here = clinic.memberOf('assistant').organization_id ?? '';
  const { user_id } = clinic.memberOf('owner');
  const places = clinic.server.services.rows.find('user_organization_associations', { user_id });
  // The first of the owner's organizations that isn't the assistant's.
  const elsewhere = places.find(({ organization_id }) => organization_id !== here)?.organization_id ?? '';
  addPatient(here, 'لؤلؤة');
  addPatient(elsewhere, 'ياقوتة');
  rana = await clinic.signIn('owner', DESKTOP);
});
afterAll(() => clinic.close());

const panel = (page: Page, name: 'todays-appointments' | 'due-payments') => page.getByTestId(name);

it('shows who comes today and what is owed, only of the clinic that is open', async () => {
  await rana.getByTestId('tab-dashboard').click();
  const shows = async (name: string, other: string) => {
    for (const list of [panel(rana, 'todays-appointments'), panel(rana, 'due-payments')]) {
      // The expected name has to come first: a count doesn't wait, so zero in a panel that is
      // still loading would prove nothing.
      await list.getByText(name).first().waitFor();
      expect(await list.getByText(other).count()).toBe(0);
    }
  };
  await shows('لؤلؤة', 'ياقوتة');
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة النور' }).click();
  await shows('ياقوتة', 'لؤلؤة');
  expect(clinic.faults).toEqual([]);
});

it('leaves out what somebody may not see, and goes to the next tab once nothing is left', async () => {
  const huda = await clinic.signIn('assistant', DESKTOP);
  await huda.getByTestId('tab-dashboard').click();
  await panel(huda, 'todays-appointments').getByText('لؤلؤة').waitFor();
  expect(await huda.getByText('الدفعات المستحقة').count()).toBe(0);

  for (const right of ['own_appointments.read', 'non_own_appointments.read_basic'] as const)
    clinic.setRight('assistant', right, 'deny');
  await panel(huda, 'todays-appointments').waitFor({ state: 'detached' });
  // Without appointments and tasks the dashboard is empty, so the page must move on by itself,
  // without a reload.
  for (const right of ['own_tasks.read', 'non_own_tasks.read'] as const) clinic.setRight('assistant', right, 'deny');
  await huda.waitForURL('**/patients');
  await huda.getByTestId('tab-dashboard').waitFor({ state: 'detached' });
  // Whoever may not see patients either begins with the next tab.
  clinic.setRight('assistant', 'patients.view', 'deny');
  await huda.getByTestId('tab-patients').waitFor({ state: 'detached' });
  await huda.goto('/');
  await huda.waitForURL('**/treatments');
  expect(clinic.faults).toEqual([]);
});
