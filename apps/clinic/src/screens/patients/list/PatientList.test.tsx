/*
 * Drives the whole list as a user would, in a test clinic with one patient, "huda", who has file
 * number 12. Most cases type a search, press the add button and look at what the form starts with:
 * a typed name is carried over when nobody was found, while text that found somebody, or a number
 * that a hidden patient has, is dropped. The rest covers the hint for archived patients, how
 * namesakes are told apart, and the search for a single digit.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FabProvider } from '#/components/floating/FabProvider';
import { configureFts } from '#/library/data/search/configureFts';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { PatientList } from './PatientList';

// Vitest moves this above the imports, so `PatientList` gets the replacement as well.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await configureFts(clinic);
  await clinic.insert('patient_profiles', {
    id: 'huda',
    organization_id: 'clinic',
    first_name: 'هدى',
    org_local_id: '12',
  });
});
afterEach(() => clinic.close());

/**
 * The list doesn't keep the search term itself, so without this state nothing typed would stay.
 */
const List = () => {
  const [searchTerm, setSearchTerm] = useState('');
  return (
    <UserProvider value={{ userId: 'rana' } as UserContextValue}>
      <EmbeddedAddress>
        <FabProvider>
          <PatientList embedded searchTerm={searchTerm} onSearch={setSearchTerm} />
        </FabProvider>
      </EmbeddedAddress>
    </UserProvider>
  );
};

const typedIn = (field: HTMLElement) => (field as HTMLInputElement).value;

it.each([
  ['a phone', false],
  ['a computer', true],
])('adds on %s who was searched for in vain, with the name that was typed', async (_, hasMouse) => {
  // On touch the add button floats over the list, with a mouse it doesn't: the typed name must
  // reach the form either way.
  isMouseDrivenUi$.set(hasMouse);
  const user = await clinic.show(<List />);
  await screen.findByTestId('patient-row-huda');
  const search = screen.getByTestId('patient-search');
  await user.type(search, 'سامر العلي');
  await screen.findByText('لا نتائج مطابقة');
  await user.click(await screen.findByTestId('add-patient-button'));

  const form = await screen.findByTestId('patient-form');
  const first = await within(form).findByLabelText(/الاسم الأول/);
  expect(typedIn(first)).toBe('سامر');
  await user.click(screen.getByTestId('form-save'));
  await waitFor(() => expect(screen.queryByTestId('patient-form')).toBeNull());

  // The next patient is somebody else, even before the list shows the first one.
  await user.click(screen.getByTestId('add-patient-button'));
  // The search box still holds a name, but it belongs to the patient just saved and must not fill
  // the form again.
  expect(typedIn(await within(await screen.findByTestId('patient-form')).findByLabelText(/الاسم الأول/))).toBe('');
  await clinic.sync();
  // The new patient's id isn't known here, so any row will do, except for test ids that go on with
  // "ellipsis".
  await screen.findByTestId(/^patient-row-(?!ellipsis)/);
  expect(typedIn(search)).toBe('سامر العلي');
});

// The number 1017 finds "khaled" as a part of 21017. A search with results says nothing about a
// new patient, so neither the name nor the file number is filled in.
it.each(['خالد', '1017'])('adds somebody new after a search for %s that found others', async (typed) => {
  await clinic.insert('patient_profiles', {
    id: 'khaled',
    organization_id: 'clinic',
    first_name: 'خالد',
    last_name: 'العلي',
    org_local_id: '21017',
  });
  const user = await clinic.show(<List />);
  await user.type(await screen.findByTestId('patient-search'), typed);
  // Until then the rows may be those from before the search, and `add` decides by the rows.
  await waitFor(() => expect(screen.queryByTestId('patient-row-huda')).toBeNull());
  await screen.findByTestId('patient-row-khaled');
  await user.click(screen.getByTestId('add-patient-button'));
  const form = within(await screen.findByTestId('patient-form'));
  expect(typedIn(await form.findByLabelText(/الاسم الأول/))).toBe('');
  expect(typedIn(form.getByLabelText(/رقم الملف/))).toBe('');
});

it('names the archived patient whose file number was typed, unless somebody else has it, too', async () => {
  // The first two are archived; "longer" puts `archived_at` back to null and so stays in the list.
  const of = { organization_id: 'clinic', archived_at: '2026-01-01T00:00:00.000Z' };
  await clinic.insert(
    'patient_profiles',
    { ...of, id: 'gone', first_name: 'سناء', last_name: 'القباني', org_local_id: '1017' },
    { ...of, id: 'former', first_name: 'ريم', org_local_id: '12' },
    { ...of, id: 'longer', first_name: 'سامر', org_local_id: '21017', archived_at: null },
  );
  const user = await clinic.show(<List />);
  const search = await screen.findByTestId('patient-search');
  await user.type(search, '١٠١٧');
  expect((await screen.findByTestId('archived-with-number')).textContent).toBe('في الأرشيف بهذا الرقم: سناء القباني');
  await screen.findByTestId('patient-row-longer');
  // The number stays theirs, also where no other contains it.
  await clinic.db.deleteFrom('patient_profiles').where('id', '=', 'longer').execute();
  await clinic.sync();
  await screen.findByText('لا نتائج مطابقة');
  await user.click(screen.getByTestId('add-patient-button'));
  const form = within(await screen.findByTestId('patient-form'));
  // Nobody is in the list now, yet the number isn't filled in, since "gone" still has it in the
  // archive.
  expect(typedIn(await form.findByLabelText(/رقم الملف/))).toBe('');
  await user.click(screen.getByTestId('layer-close-button'));
  await user.clear(search);
  await user.type(search, '12');
  await screen.findByTestId('patient-row-huda');
  // Number 12 belongs to the archived "former" and to "huda" as well, so the list already shows an
  // owner and there is no hint.
  await waitFor(() => expect(screen.queryByTestId('archived-with-number')).toBeNull());
});

it('tells two patients of one name by their phone numbers where they have no file numbers', async () => {
  const of = { organization_id: 'clinic', first_name: 'محمد', last_name: 'الخطيب' };
  await clinic.insert(
    'patient_profiles',
    { ...of, id: 'one' },
    { ...of, id: 'two' },
    { ...of, id: 'known', org_local_id: '7' },
  );
  await clinic.insert(
    'patient_phone_numbers',
    { id: 'a', patient_profile_id: 'one', value: '+963944123456' },
    { id: 'b', patient_profile_id: 'two', value: '+963933222333' },
    { id: 'c', patient_profile_id: 'known', value: '+963955111222' },
    { id: 'd', patient_profile_id: 'huda', value: '+963955111333' },
  );
  await clinic.show(<List />);
  // The names have no digits, so what is left is the number that the row shows.
  const digitsOf = (id: string) => screen.getByTestId(`patient-row-${id}`).textContent?.replace(/\D/g, '');
  await screen.findByTestId('patient-row-one');
  // The patient with number 7 has namesakes and a phone number too, but the file number is enough
  // to tell them apart.
  await waitFor(() =>
    expect(['one', 'two', 'known', 'huda'].map(digitsOf)).toEqual(['963944123456', '963933222333', '7', '12']),
  );
});

it('says at once that nobody has a short file number', async () => {
  const user = await clinic.show(<List />);
  await screen.findByTestId('patient-row-huda');
  await user.type(screen.getByTestId('patient-search'), '١');
  // The 1 is part of 12, but a single digit doesn't count as a match for it.
  await screen.findByText('لا نتائج مطابقة');
  // Typed behind the first digit, so the search is now "١٢".
  await user.type(screen.getByTestId('patient-search'), '٢');
  await screen.findByTestId('patient-row-huda');
});

// The last one: the device remembers the filter.
it('leaves a number that was searched for with its owner, whom a filter hides', async () => {
  const user = await clinic.show(<List />);
  await user.click(await screen.findByTestId('patient-filter-trigger'));
  await user.click(await screen.findByTestId('patient-filter-today'));
  await user.keyboard('{Escape}');
  await user.type(screen.getByTestId('patient-search'), '12');
  await screen.findByText('لا نتائج مطابقة');
  await user.click(screen.getByTestId('add-patient-button'));
  const form = within(await screen.findByTestId('patient-form'));
  // The empty list makes `add` pass on "12", but that number is taken by "huda", so the form
  // leaves the field empty.
  expect(typedIn(await form.findByLabelText(/رقم الملف/))).toBe('');
});
