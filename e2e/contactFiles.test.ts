/*
 * Imports contacts that phones and address books have exported, three vCard files and one CSV, and
 * compares the patients on the server with `FILES`. Each file goes through the same menu, file
 * chooser and dialog on a phone. At the end a CSV is chosen where a vCard is expected, and a
 * dialog must say that it holds no contacts.
 */
import { fileURLToPath } from 'node:url';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

const FIXTURES = new URL('../apps/clinic/src/screens/patients/import/contactFiles/fixtures/', import.meta.url);

/**
 * Stored numbers are sorted before they are compared, so `numbers` must be in sorted order here.
 */
const FILES = [
  {
    file: 'android.vcf',
    name: 'سمير عبد الكريم الحلبي',
    numbers: ['+963112223344', '+963944100201'],
    note: 'حساسية بنسلين; قصور كلوي\nيتصل بعد العصر',
  },
  {
    file: 'iphone.vcf',
    name: 'ليلى النجار',
    numbers: ['+963113334455', '+963933100202'],
    note: 'حامل; الشهر السادس, تفضّل الصباح\nأخت',
  },
  {
    file: 'version4.vcf',
    name: 'باسل قدور',
    numbers: ['+963215556677', '+963955100203'],
    note: 'يخاف الإبر; تكلّم معه\nابنه',
  },
  {
    file: 'google.csv',
    name: 'هالة',
    numbers: ['+963314445555', '+963988100204', '+963988100205'],
    note: 'مميّع دم; "وارفارين"\nتحضر',
  },
];

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

it('makes patients of what phones and address books export', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  await waitForFirstSync(rana);
  const choose = async (entry: string, file: string) => {
    // Begins to wait before the clicks, as a chooser that opens while nobody waits for it would be
    // missed.
    const chooser = rana.waitForEvent('filechooser');
    await rana.getByTestId('patient-options').click();
    await rana.getByTestId(entry).click();
    await (await chooser).setFiles(fileURLToPath(new URL(file, FIXTURES)));
  };
  for (const { file, name } of FILES) {
    // The ending picks the menu entry: `android.vcf` goes to `import-vcf`, `google.csv` to
    // `import-csv`.
    await choose(`import-${file.split('.')[1]}`, file);
    await rana.getByTestId('import-contacts-all').click();
    await rana.getByTestId('import-contacts-submit').click();
    // On a busy computer it is still there when the next one opens.
    await rana.getByTestId('import-contacts').waitFor({ state: 'detached' });
    await rana.getByTestId('patients').getByText(name).waitFor();
  }

  const { rows } = clinic.server.services;
  const stored = () =>
    FILES.map(({ name: first_name }) => {
      const [patient] = rows.find('patient_profiles', { first_name });
      const numbers = patient && rows.find('patient_phone_numbers', { patient_profile_id: patient.id });
      return { numbers: numbers?.map(({ value }) => value).sort(), note: patient?.note };
    });
  // A note may hold more than is given here, but the numbers must be exactly these.
  const expected = FILES.map(({ numbers, note }) => ({ numbers, note: expect.stringContaining(note) }));
  await expect.poll(stored).toEqual(expected);

  await choose('import-vcf', 'google.csv');
  await rana.getByRole('dialog', { name: 'لا جهات اتصال في هذا الملف' }).waitFor();
  expect(clinic.faults).toEqual([]);
});
