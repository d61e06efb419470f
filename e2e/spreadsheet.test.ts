/*
 * Follows an import of patients from the template to the server's rows. The test downloads the
 * template through the page, writes one row into its XML as an office program would, and hands the
 * result to the file chooser. It then compares the stored patient with the cells.
 */
import { readFile } from 'node:fs/promises';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from './support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

const saveTemplate = async (page: Page) => {
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'تحميل قالب الاستيراد' }).click();
  expect((await download).suggestedFilename()).toBe('نموذج-استيراد-المرضى.xlsx');
  // `path` waits until the download is complete, so the file can be read in full.
  return readFile(await (await download).path());
};

/** Fills in the row below the headers. Numbers are cells of digits, as an office program stores them. */
const fillIn = (template: Uint8Array, cells: readonly (string | number)[]) => {
  const files = unzipSync(template);
  const row = cells.map((cell, index) => {
    // Character 65 is 'A', so the first cell is A2 and the eighth H2. This holds for up to 26
    // columns.
    const place = `${String.fromCharCode(65 + index)}2`;
    return typeof cell === 'number'
      ? `<c r="${place}"><v>${cell}</v></c>`
      : `<c r="${place}" t="inlineStr"><is><t>${cell}</t></is></c>`;
  });
  const sheet = 'xl/worksheets/sheet1.xml';
  // Inserts the row before the closing tag, and thus after the row of headers.
  const xml = strFromU8(files[sheet] ?? new Uint8Array()).replace(
    '</sheetData>',
    `<row r="2">${row.join('')}</row></sheetData>`,
  );
  return Buffer.from(zipSync({ ...files, [sheet]: strToU8(xml) }));
};

it('imports patients from a filled-in template', async () => {
  const rana = await clinic.signIn('owner');
  await rana.getByTestId('patient-options').click();
  await rana.getByTestId('import-xlsx').click();
  // Spreadsheets store a date as a count of days. 32,874 is 1 January 1990, and 63 days later is 5
  // March, as expected below.
  const BIRTH_DATE = 32_937;
  // The phone number is a bare number without its country code, which the import has to add:
  // 933123987 becomes +963933123987.
  const cells = ['نورس السيوفي', 963_000_000_042, 933_123_987, 'n@example.com', 'دمشق', BIRTH_DATE, 'ذكر', 'حساسية'];
  const buffer = fillIn(await saveTemplate(rana), cells);

  const chooser = rana.waitForEvent('filechooser');
  await rana.getByRole('button', { name: 'اختيار ملف من الجهاز' }).click();
  await (await chooser).setFiles({ name: 'مرضى.xlsx', mimeType: '', buffer });
  await rana.getByTestId('import-contacts-submit').click();
  await rana.getByTestId('patients').getByText('نورس السيوفي').click();
  // The page may show the number in either kind of digits. `first` keeps the wait valid if several
  // elements match.
  await rana.getByText('963000000042').or(rana.getByText('٩٦٣٠٠٠٠٠٠٠٤٢')).first().waitFor();

  const { rows } = clinic.server.services;
  const stored = () => {
    const [patient] = rows.find('patient_profiles', { first_name: 'نورس' });
    const numbers = patient && rows.find('patient_phone_numbers', { patient_profile_id: patient.id });
    // While no patient is there, this gives an object without their fields instead of throwing, so
    // the poll goes on.
    return { ...patient, numbers: numbers?.map(({ value }) => value) };
  };
  await expect.poll(stored).toMatchObject({
    last_name: 'السيوفي',
    date_of_birth: '1990-03-05',
    org_local_id: '963000000042',
    gender: 'm',
    email: 'n@example.com',
    address: 'دمشق',
    note: 'حساسية',
    numbers: ['+963933123987'],
  });
  expect(clinic.faults).toEqual([]);
});
