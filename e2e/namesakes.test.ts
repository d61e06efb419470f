/*
 * Adds two patients of the same name and checks that their file numbers tell them apart in lists
 * and in an exported file. One of them is then renamed, and the numbers must go. A single page
 * serves both tests, and the second one begins on the list of treatments where the first one
 * ended.
 */
import { readFile } from 'node:fs/promises';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { findCutNumbers } from './support/findCutNumbers.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const NAME = { first_name: 'لؤلؤة', last_name: 'الزعبي' };
/**
 * Numbers are stored with Latin digits and shown with Arabic ones, so the lists are searched for
 * one form and the file for the other.
 */
const FILES = [
  { stored: '1143', shown: '١١٤٣' },
  { stored: '1044', shown: '١٠٤٤' },
];

let clinic: Clinic;
let rana: Page;
let patients: string[];

/**
 * A fixed hour of today in local time, from which the appointments and the due date are reckoned.
 */
const noon = new Date();
noon.setHours(12, 0, 0, 0);

/** Adds a patient who comes today, has paid something, and owes the rest. */
const addPatient = ({ stored }: (typeof FILES)[number], index: number) => {
  const { organization_id } = clinic.memberOf('doctor');
  // Later than all that the demonstration has, so that the lists begin with it.
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const patient = { organization_id, org_local_id: stored, ...NAME, ...times };
  const patient_profile_id = clinic.add('patient_profiles', patient);
  const [service] = clinic.server.services.rows.find('treatment_types', {});
  const treatment = { patient_profile_id, treatment_type_id: service?.id, amount: 90, currency: 'USD' };
  const treatment_id = clinic.add('treatments', { ...treatment, starts_at: now, ...times });
  // Each patient gets an hour of his own, so that the appointments don't overlap: index 0 from 12
  // to 13, index 1 from 13 to 14.
  const [start, end] = [index, index + 1].map((hour) => new Date(noon.getTime() + hour * HOUR_MS).toISOString());
  clinic.book(patient_profile_id, start as string, end as string, { treatment_id });
  const money = { organization_id, patient_profile_id, treatment_id, kind: 'paid_by_patient_to_organization' };
  const due_at = new Date(noon.getTime() - DAY_MS).toISOString();
  // Of the 90 for the treatment, 40 are paid now and 50 were due yesterday at noon. The first puts
  // the patient among the transactions, the second among the due payments.
  clinic.add('transactions', { ...money, amount: 40, currency: 'USD', paid_at: now, ...times });
  clinic.add('transactions', { ...money, amount: 50, currency: 'USD', due_at, ...times });
  return patient_profile_id;
};

beforeAll(async () => {
  clinic = await openClinic();
  patients = FILES.map(addPatient);
  rana = await clinic.signIn('owner', PHONE);
  await waitForFirstSync(rana);
});
afterAll(() => clinic.close());

it('tells patients of one name apart wherever they are listed, on phones and computers', async () => {
  const lists: [path: string, list: string][] = [
    ['/dashboard', 'todays-appointments'],
    ['/dashboard', 'due-payments'],
    ['/transactions/all', 'transactions'],
    ['/treatments', 'treatments'],
  ];
  for (const { viewport } of [DESKTOP, PHONE]) {
    // The same page changes its size, which spares a second device and a second sync.
    await rana.setViewportSize(viewport);
    for (const [path, list] of lists) {
      await rana.goto(path);
      for (const { shown } of FILES) await rana.getByTestId(list).getByText(shown).first().waitFor();
      // Looked for only when both numbers are there, since a list that is still empty has nothing
      // to cut.
      expect(await findCutNumbers(rana)).toEqual([]);
    }
  }
});

it('names them so in a file, and no longer once one of them is called otherwise', async () => {
  const download = rana.waitForEvent('download');
  await rana.getByTestId('export-button').click();
  await rana.getByTestId('export-csv').click();
  const file = await readFile(await (await download).path(), 'utf8');
  // The two invisible characters isolate the number, so that its digits don't get mixed up with
  // the Arabic name in direction.
  for (const { stored } of FILES) expect(file).toContain(`لؤلؤة الزعبي \u2068${stored}\u2069`);

  const [id = ''] = patients;
  const [patient] = clinic.server.services.rows.find('patient_profiles', { id });
  // Changed on the server, with the other fields kept, so the open page must learn of it by
  // itself.
  clinic.write('patient_profiles', id, { ...patient, first_name: 'ياقوتة' });
  const list = rana.getByTestId('treatments');
  await list.getByText('ياقوتة').first().waitFor();
  // Both numbers must go, also that of the patient who kept the name, as nobody shares it now.
  for (const { shown } of FILES) await list.getByText(shown).waitFor({ state: 'detached' });
  expect(clinic.faults).toEqual([]);
});
