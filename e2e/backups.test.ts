/*
 * Downloads a clinic's backup as its owner, and compares the patients in the file with the
 * server's rows. The same page then connects a Drive account and comes back. Last, a doctor opens
 * the same address and finds no download there.
 */
import { readFile } from 'node:fs/promises';
import { getTableNameLabel } from '@quorvelane/domain/tableLabels';
import { strFromU8, unzipSync } from 'fflate';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('gives the owner all patients in a file, connects a Drive, and is closed to a doctor', async () => {
  const [rana, sami] = await Promise.all([clinic.signIn('owner', DESKTOP), clinic.signIn('doctor', PHONE)]);
  const { rows } = clinic.server.services;
  const ofClinic = { organization_id: clinic.memberOf('doctor').organization_id };
  // The copies that exist already are noted, so that the new one can be told apart by its id.
  const earlier = new Set(rows.find('backup_records', ofClinic).map(({ id }) => id));
  await rana.goto('/settings/backups');
  await rana.getByTestId('backup-download').click();
  const download = rana.waitForEvent('download');
  await rana.getByRole('dialog').getByRole('button', { name: 'تحميل' }).click();
  const tables = unzipSync(await readFile(await (await download).path()));

  // Without such a file in the archive, the text is empty and the count below fails.
  const written = strFromU8(tables[`${getTableNameLabel('patient_profiles')}.csv`] ?? new Uint8Array());
  const idsOf = (where: object) => rows.find('patient_profiles', where).map(({ id }) => id);
  // All patients on the server are looked for, those of other clinics too. The sets are equal only
  // if none of this clinic is left out and none of another has slipped in. The minimum keeps two
  // nearly empty sets from passing.
  const copied = idsOf({}).filter((id) => written.includes(id));
  expect(copied.length).toBeGreaterThan(10);
  expect(new Set(copied)).toEqual(new Set(idsOf(ofClinic)));

  // The page is still there, and has the new copy among the others.
  const made = rows.find('backup_records', ofClinic).find(({ id }) => !earlier.has(id));
  await rana.getByTestId(`backup-record-${made?.id}`).waitFor();
  expect(new URL(rana.url()).pathname).toBe('/settings/backups');

  // Google's page takes this one's place, and leads back to it.
  await rana.getByTestId('drive-connect').click();
  await rana.getByRole('button', { name: 'layla@gmail.test' }).click();
  await rana.getByText('تم ربط Google Drive').waitFor();
  await rana.getByTestId('drive-address').getByText('layla@gmail.test').waitFor();

  await sami.goto('/settings/backups');
  // Counting doesn't wait, so the heading must be there first: a page still loading would have no
  // button either.
  await sami.getByTestId('screen-header').getByRole('heading', { name: 'النسخ الاحتياطي' }).waitFor();
  expect(await sami.getByTestId('backup-download').count()).toBe(0);
  expect(clinic.faults).toEqual([]);
});
