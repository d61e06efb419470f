/*
 * Tests the imports through the real options button, with the phone's contacts and the file picker
 * mocked. Each case gets a fresh clinic, sets what is refused or what the mocks answer, and
 * presses an entry through start. It then checks the message or the ticks among the contacts.
 */
import { fireEvent, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { pickFile } from '#/device/pickFile';
import { openTestClinic } from '#test/openTestClinic';
import { PatientOptionsButton } from './PatientOptionsButton';

/**
 * Hoisted because vi.mock is moved above the imports, and its factory needs this object there.
 */
const device = vi.hoisted(() => ({ askForPermission: vi.fn(), pick: vi.fn() }));
vi.mock('#/device/contacts', () => ({ deviceContacts: device }));
vi.mock('#/device/pickFile', () => ({ pickFile: vi.fn() }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  // Calls must not carry over, since one case expects that no file was picked.
  vi.clearAllMocks();
});

/**
 * A component of its own, as useLazyLayer is a hook and can't be called in a test's body.
 */
const Options = () => <PatientOptionsButton menu={useLazyLayer()} filters={{ clear: true }} searchTerm="" />;
const start = async (entry: string) => {
  await clinic.show(<Options />);
  fireEvent.click(screen.getByTestId('patient-options'));
  // Awaited, unlike the button: the menu is imported lazily and appears later.
  fireEvent.click(await screen.findByTestId(entry));
};
/** Returns the text of the message, and dismisses it. */
const readAnswer = async () => {
  const { textContent } = await screen.findByTestId('question-dialog');
  fireEvent.click(screen.getByRole('button', { name: 'حسناً' }));
  return textContent;
};
const offer = (text: string) =>
  vi.mocked(pickFile).mockResolvedValue({ name: 'contacts', bytes: new TextEncoder().encode(text) });

// The entry is dimmed but can be pressed, so the refusal has to come as a message.
it('tells members who may not add patients so, and opens nothing', async () => {
  clinic.refused.add('patients.add');
  await start('import-vcf');
  expect(await readAnswer()).toContain('ليس لديك صلاحية');
  expect(pickFile).not.toHaveBeenCalled();
});

it('leaves the choice among the contacts of a file to the user', async () => {
  offer('BEGIN:VCARD\nFN:هند\nTEL:0944100201\nEND:VCARD');
  await start('import-vcf');
  expect((await screen.findByTestId('import-contacts-all')).getAttribute('aria-checked')).toBe('false');
});

// The counterpart of the case above: the same contact, but already chosen once on the phone, so
// the box for all starts ticked.
it('begins with ticks for contacts that were picked on the phone', async () => {
  device.askForPermission.mockResolvedValue(true);
  device.pick.mockResolvedValue([{ givenName: 'هند', phones: ['0944100201'] }]);
  await start('import-device');
  expect((await screen.findByTestId('import-contacts-all')).getAttribute('aria-checked')).toBe('true');
});

// In the damaged file a quote opens before the first name and is not closed.
it.each([
  ['a file of another kind', 'import-vcf', 'First Name', 'لا جهات اتصال في هذا الملف'],
  ['a damaged file', 'import-csv', 'First Name\n"هند\nرامي', 'تعذّرت قراءة الملف'],
  ['a refused permission', 'import-device', '', 'لم يتم منح صلاحية الوصول إلى جهات الاتصال'],
])('says what is wrong with %s', async (_, entry, text, expected) => {
  device.askForPermission.mockResolvedValue(false);
  offer(text);
  await start(entry);
  expect(await readAnswer()).toContain(expected);
});
