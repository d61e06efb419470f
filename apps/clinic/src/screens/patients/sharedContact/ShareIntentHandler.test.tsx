import { act, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { SharedItem } from '#/device/sharedItems';
import { HomeCountryProvider } from '#/library/locale/clinicCurrencies';
import { authenticatedAppReady$ } from '#/library/startup/authenticatedAppReady';
import { newPatientPhoneRows } from '#/records/patients/phoneNumbers/newPatientPhoneRows';
import { router } from '#test/expo-router';
import { openTestClinic } from '#test/openTestClinic';
import ShareIntentHandler from './ShareIntentHandler';

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs the object. The path
 * is read at each call, so a test can move to another screen between renders.
 */
const place = vi.hoisted(() => ({ path: '/patients', country: 'SY' }));
vi.mock('expo-router', async (original) => ({ ...(await original<object>()), usePathname: () => place.path }));

/**
 * The number is written in its national form, while `add` stores +963944123456 by default, so the
 * two match only after normalizing. Some tests replace parts of this text, which must therefore
 * stay findable in it.
 */
const CARD = [
  'BEGIN:VCARD',
  'VERSION:3.0',
  'N:الخطيب;سلمى;;;',
  'TEL;TYPE=CELL:0944 123 456',
  'NOTE:حساسية بنسلين',
  'END:VCARD',
].join('\r\n');

const text = (value: string): SharedItem => ({ value, mimeTypes: ['text/plain'], fileName: null });
/**
 * Here `value` is just an address and the content comes from `readContent`. The type is null
 * unless given, which leaves the file's name as the only hint.
 */
const file = (fileName: string, content: string, type: string | null = null): SharedItem => ({
  value: `file:///${fileName}`,
  mimeTypes: [type],
  fileName,
  readContent: async () => content,
});

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  authenticatedAppReady$.set(true);
  // Changes the object in place, as the mocked `usePathname` holds on to this very one.
  Object.assign(place, { path: '/patients', country: 'SY' });
});
afterEach(() => clinic.close());

/** What other applications share, as a phone hands it over. */
const share = async (...first: SharedItem[]) => {
  // Stands for the device's store: `clear` and `shareNext` replace the list, and the functions
  // below read whatever is current.
  let items = first;
  const listeners = new Set<() => void>();
  const shared = {
    readKey: () => items.map(({ value }) => value).join('|'),
    read: async () => items,
    clear: () => {
      items = [];
    },
    subscribe: (listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  const user = await clinic.show(
    <HomeCountryProvider value={place.country}>
      <ShareIntentHandler shared={shared} />
    </HomeCountryProvider>,
  );
  const shareNext = (...next: SharedItem[]) =>
    act(async () => {
      // The items are replaced before the listeners run, because a listener may read them at once.
      items = next;
      for (const listener of listeners) listener();
    });
  return { user, shareNext, isWaiting: () => items.length > 0 };
};

/**
 * The id is also the first name, which makes the sorted rows and the options' test ids
 * predictable. `columns` comes last and can override both.
 */
const add = async (id: string, columns: object = {}, number = '+963944123456') => {
  await clinic.insert('patient_profiles', { id, first_name: id, organization_id: 'clinic', ...columns });
  await clinic.insert('patient_phone_numbers', ...newPatientPhoneRows(id, [number], '2026-01-01'));
};
/**
 * Sorted, since the tests compare the rows by position.
 */
const patients = () => clinic.db.selectFrom('patient_profiles').selectAll().orderBy('first_name').execute();
const save = () => screen.findByTestId('contact-import-save');
const isOff = async () => (await save()).matches(':disabled, [aria-disabled="true"]');
const hasGone = () => waitFor(() => expect(screen.queryByTestId('contact-import')).toBeNull());
const choice = (action: string) => screen.findByTestId(`contact-import-choice-${action}`);

it('adds the first contact that was shared as a patient, once for two presses', async () => {
  const { user, isWaiting, shareNext } = await share();
  // The plain text holds no card and the second item is declared as an image, so the file is used,
  // although its extension is in capitals. It holds two cards, of which the first is imported.
  await shareNext(text('مرحبًا'), file('photo.jpg', CARD, 'image/jpeg'), file('سلمى.VCF', `${CARD}\r\n${CARD}`));
  await screen.findByText('لم نجد أي مريض مسجّل بنفس رقم الهاتف. سيتم إنشاء سجل مريض جديد.');
  // `toMatchObject` also compares the length of an array, so a second patient from the second
  // press would fail the test below.
  await user.dblClick(await save());
  await hasGone();
  expect(await patients()).toMatchObject([{ first_name: 'سلمى', last_name: 'الخطيب', note: 'حساسية بنسلين' }]);
  expect(clinic.track.mock.calls).toEqual([
    ['patient:imported_from_share', { patientId: expect.any(String), isNew: true }],
  ]);
  expect(isWaiting()).toBe(false);
});

it('imports nothing until the patients with that number are known, then merges into the chosen one', async () => {
  await add('ريما', { note: 'سكري' });
  await add('سامر');
  let finish = () => {};
  // The open transaction holds back the search, which keeps the matches undefined until `finish`
  // is called. `finish` gets its real function only when the transaction's callback runs.
  const work = clinic.db.transaction().execute(() => new Promise<void>((resolve) => (finish = resolve)));
  const { user } = await share(text(CARD));
  expect(await isOff()).toBe(true);
  expect(screen.queryByText(/لم نجد أي مريض/)).toBeNull();
  finish();
  await work;

  expect((await choice('merge_ريما')).ariaChecked).toBe('true');
  await user.click(await choice('merge_سامر'));
  await user.click(await save());
  await hasGone();
  // Each note is still in its own row: the merge touched the chosen patient and left the
  // preselected one alone. Two rows also mean that no third patient was added.
  expect(await patients()).toMatchObject([{ note: 'سكري' }, { note: 'حساسية بنسلين' }]);
});

it('waits for the first sync, which may bring the contact’s patient', async () => {
  clinic.currentStatus.isFirstSyncCompleted = false;
  await share(text(CARD));
  expect(await isOff()).toBe(true);
  // Added while the search is still disabled, so the first search after the sync already finds
  // this patient.
  await add('ريما');
  await act(async () => clinic.changeStatus({ isFirstSyncCompleted: true }));
  expect((await choice('merge_ريما')).ariaChecked).toBe('true');
});

it('merges the contact into nobody else when the chosen patient was archived meanwhile', async () => {
  await add('ريما');
  await add('سامر');
  const { user, isWaiting } = await share(text(CARD));
  await choice('merge_ريما');
  // Archived behind the dialog's back: it still offers the patient from its earlier search, and
  // the import itself has to fail.
  await clinic.db.updateTable('patient_profiles').set({ archived_at: '2026-03-01' }).where('id', '=', 'ريما').execute();
  await user.click(await save());
  await screen.findByText(/لم يعد هذا المريض بين مرضى العيادة/);
  // The search after the failure leaves one other match. Had the choice not been kept, the
  // selection would have moved on to that patient and the next press would have merged into them.
  expect(await isOff()).toBe(true);
  await user.dblClick(await save());
  expect(await patients()).toMatchObject([{ note: null }, { note: null }]);
  expect(isWaiting()).toBe(true);

  await user.click(await choice('import_new'));
  await user.click(await save());
  await hasGone();
  // Three, because the archived patient's row still exists and `patients` doesn't leave it out.
  expect(await patients()).toHaveLength(3);
});

// A match is preselected unless the user may add but not edit. With neither right the merge stays
// selected, but it can't be saved.
it.each([
  [['add'], 'merge_ريما', false],
  [['edit'], 'import_new', false],
  [['add', 'edit'], 'merge_ريما', true],
])('offers what is allowed without the right to %s', async (refused, chosen, isRefused) => {
  await add('ريما');
  for (const action of refused) clinic.refused.add(`patients.${action}`);
  await share(text(CARD));
  expect((await choice(chosen)).ariaChecked).toBe('true');
  expect(await isOff()).toBe(isRefused);
});

// Neither number is found as written. The first line has 20 digits, whose last nine, 933765432,
// belong to the other number. In the second, 03123456 isn't the end of 9613123456. Both need the
// country's normalized form.
it.each([
  ['two numbers in one line', 'SY', '0944 123 456 / 0933 765 432', '+963944123456'],
  ['a number that is short without its calling code', 'LB', '03 123 456', '+9613123456'],
])('finds the patient of %s', async (_, country, shared, stored) => {
  await add('ريما', {}, stored);
  place.country = country;
  await share(text(CARD.replace('0944 123 456', shared)));
  expect((await choice('merge_ريما')).ariaChecked).toBe('true');
});

it('leads to the patients first, and forgets a contact that nobody wants', async () => {
  place.path = '/appointments';
  const navigate = vi.spyOn(router, 'navigate');
  const { user, shareNext, isWaiting } = await share(text(CARD));
  // The mocked path doesn't follow the navigation, so the test changes it by hand further down.
  await waitFor(() => expect(navigate).toHaveBeenCalledWith('/patients', { withAnchor: true }));
  expect(screen.queryByTestId('contact-import')).toBeNull();
  place.path = '/patients';
  // The added space changes the key of the shared items, and the listeners make the handler look
  // again.
  await shareNext(text(`${CARD} `));
  await user.click(await screen.findByTestId('layer-close-button'));
  await hasGone();
  expect([isWaiting(), await patients()]).toEqual([false, []]);
});

// Covers different ways to fail: no card at all, a card without an end, content that can't be
// read, and a card with 5001 numbers.
it.each([
  ['a text', text('مرحبًا')],
  ['a broken card', text('BEGIN:VCARD')],
  ['a file that is gone', { ...file('a.vcf', ''), readContent: () => Promise.reject(new Error('gone')) }],
  ['a card of thousands of numbers', text(CARD.replace('TEL', `${'TEL:0944123456\r\n'.repeat(5000)}TEL`))],
])('says that %s holds no contact', async (_, item) => {
  const { user, isWaiting } = await share(item);
  await screen.findByText('لا يحوي ما وصل من التطبيق الآخر جهة اتصال يمكن قراءتها.');
  await user.click(screen.getByText('حسنًا'));
  expect(isWaiting()).toBe(false);
});
