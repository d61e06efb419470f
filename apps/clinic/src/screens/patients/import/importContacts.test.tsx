/*
 * Presses an import button for two contacts in a test clinic and checks what the user, the
 * tracking and the local database get from it. `beforeEach` opens a clinic for the test, and
 * `importAll` mounts the button beside the progress display and presses it. The button's text is
 * the hook's answer, so the first tests wait for "true" or "false" to know that the import has
 * ended; the last one follows `importProgress$` instead.
 */
import { cleanup, screen, waitFor } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { Button, ButtonText } from '#/components/Button';
import { toasts$ } from '#/components/toast';
import { openTestClinic } from '#test/openTestClinic';
import { ImportProgress } from './ImportProgress';
import { importProgress$ } from './importProgress';
import { useImportContactsAsPatients } from './useImportContactsAsPatients';

const CONTACTS = ['ريما', 'سامي'].map((firstName, index) => ({ id: `${index}`, data: { firstName } }));

function Importer() {
  const importContacts = useImportContactsAsPatients('vcf');
  // Undefined until the import has answered, so the button matches neither "true" nor "false" too
  // early.
  const [answer, setAnswer] = useState<boolean>();
  return (
    <>
      <Button onPress={async () => setAnswer(await importContacts(CONTACTS))}>
        <ButtonText>{`${answer}`}</ButtonText>
      </Button>
      <ImportProgress />
    </>
  );
}

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  Object.assign(clinic.currentStatus, { pendingUploadCount: CONTACTS.length, connected: true });
});
afterEach(() => clinic.close());

const importAll = async () => {
  const user = await clinic.show(<Importer />);
  await user.click(screen.getByRole('button'));
};
const countPatients = async () => (await clinic.db.selectFrom('patient_profiles').select('id').execute()).length;

it('says that patients are being uploaded until the server has them', async () => {
  await importAll();
  await screen.findByText('true');
  expect(toasts$.peek()).toMatchObject([{ text: 'اكتمل الاستيراد: مريضان' }]);
  expect(clinic.track.mock.calls).toEqual([['patient:imported_vcf', { contactCount: 2 }]]);
  await clinic.sync();
  await screen.findByText(/^المرضى المستوردون \(2\): حُفظوا على هذا الجهاز/);
  // `ps_crud` is PowerSync's queue of local changes that wait for their upload. Emptying it stands
  // for a server that has taken them.
  await clinic.powersync.execute('DELETE FROM ps_crud');
  await clinic.sync();
  await waitFor(() => expect(screen.queryByTestId('import-progress')).toBeNull());
});

it.each([
  ['the member may add no patients', async () => void clinic.refused.add('patients.add')],
  ['the device has no room', () => clinic.powersync.execute('DROP TABLE ps_data__patient_profile_label_associations')],
])('stores nothing, and says so, when %s', async (_, prepare) => {
  await prepare();
  await importAll();
  await screen.findByText('false');
  // An import that fails partway must not leave some of its patients behind.
  expect(await countPatients()).toBe(0);
  expect(clinic.track).not.toHaveBeenCalled();
  expect(screen.queryByTestId('import-progress')).toBeNull();
});

it('asks before a tab is closed during an import, also once the list that shows its progress is gone', async () => {
  // `dispatchEvent` gives false once a listener has called `preventDefault`, which is how a page
  // has the browser ask before it closes.
  const isAsked = () => !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
  const answers: boolean[] = [];
  const stop = importProgress$.onChange(({ value }) => {
    if (value === null) return;
    // Unmounts the screen at the first sign of progress, so the answers below can't depend on a
    // mounted component.
    cleanup();
    answers.push(isAsked());
  });
  await importAll();
  await waitFor(() => expect(importProgress$.peek()).toBeNull());
  stop();
  // Comparing sets demands at least one answer as well as no false one: an empty list would fail.
  expect(new Set(answers)).toEqual(new Set([true]));
  expect(isAsked()).toBe(false);
});
