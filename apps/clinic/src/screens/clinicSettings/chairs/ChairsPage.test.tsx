/*
 * Drives the chairs page as a user would, and checks the outcome on the screen or in the database.
 * Each test gets a clinic of its own with two chairs, `window` in use and `old` archived. Changes
 * by colleagues are written straight to that database while the form is open.
 */
import { cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { ChairsPage } from './ChairsPage';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  const chair = { organization_id: 'clinic', hex_color: '#0d9488' };
  // `window` gets no `archived_at`, which `read` is later expected to return as null.
  await clinic.insert(
    'chairs',
    { ...chair, id: 'window', name: 'كرسي النافذة' },
    { ...chair, id: 'old', name: 'كرسي القبو', archived_at: '2026-01-01' },
  );
});
afterEach(() => clinic.close());

const read = (id: string) =>
  clinic.db.selectFrom('chairs').select(['name', 'hex_color', 'archived_at']).where('id', '=', id).executeTakeFirst();

it('refuses a name that is taken, also by an archived chair, and keeps what was typed', async () => {
  const user = await clinic.show(<ChairsPage />);
  await user.click(screen.getByTestId('add-chair'));
  // Blanks alone are refused as an empty name. They stay in the field, so the next text is typed
  // after them.
  await user.type(await screen.findByTestId('chair-name'), '  {Enter}');
  await screen.findByText('هذا الحقل إجباريّ');
  await user.type(screen.getByTestId('chair-name'), 'كرسي القبو{Enter}');
  await screen.findByText('يوجد كرسي مؤرشف بهذا الاسم، ويمكن إلغاء أرشفته');
  // The two leading blanks are still there, although the name was compared without them: a refused
  // save must not rewrite the field.
  expect(screen.getByTestId('chair-name')).toHaveProperty('value', '  كرسي القبو');
  await user.type(screen.getByTestId('chair-name'), ' الجديد{Enter}');
  // Finding the name without the leading blanks shows that they were cut before the write.
  await waitFor(async () =>
    expect((await clinic.db.selectFrom('chairs').select('name').execute()).map(({ name }) => name)).toContain(
      'كرسي القبو الجديد',
    ),
  );
});

it('keeps what a colleague changed while the form was open', async () => {
  const user = await clinic.show(<ChairsPage />);
  await user.click(await screen.findByTestId('edit-chair-window'));
  await user.type(await screen.findByTestId('chair-name'), ' ١');
  // The colour changes after the form took its initial values. The form still holds `#0d9488`, but
  // since the user didn't touch it, saving must leave `#ef4444` in place.
  await clinic.db.updateTable('chairs').set({ hex_color: '#ef4444' }).where('id', '=', 'window').execute();
  await clinic.sync();
  await user.click(screen.getByTestId('save-chair'));
  await waitFor(async () =>
    expect(await read('window')).toEqual({ name: 'كرسي النافذة ١', hex_color: '#ef4444', archived_at: null }),
  );
});

it('says so if a colleague deleted the chair while the form was open', async () => {
  const user = await clinic.show(<ChairsPage />);
  await user.click(await screen.findByTestId('edit-chair-window'));
  await user.type(await screen.findByTestId('chair-name'), '٢');
  // The edited row disappears from the page's rows, so saving has to end in a message instead of a
  // write.
  await clinic.db.deleteFrom('chairs').where('id', '=', 'window').execute();
  await clinic.sync();
  await user.click(screen.getByTestId('save-chair'));
  await screen.findByText(/حُذف هذا السجل في هذه الأثناء/);
});

it('leaves the form by its cancel button, but asks before what was typed is lost', async () => {
  const user = await clinic.show(<ChairsPage />);
  const cancel = async () => user.click(await screen.findByRole('button', { name: 'إلغاء' }));
  const isClosed = () => waitFor(() => expect(screen.queryByTestId('chair-name')).toBeNull());
  await user.click(await screen.findByTestId('edit-chair-window'));
  // Nothing has been typed yet, so the form closes without a question.
  await cancel();
  await isClosed();
  await user.click(screen.getByTestId('edit-chair-window'));
  await user.type(await screen.findByTestId('chair-name'), '٢');
  await cancel();
  await user.click(await screen.findByRole('button', { name: 'إغلاق دون حفظ' }));
  await isClosed();
  expect(await read('window')).toMatchObject({ name: 'كرسي النافذة' });
});

it('restores an archived chair, and archives another', async () => {
  const user = await clinic.show(<ChairsPage />);
  const choose = async (id: string, action: string) => {
    await user.click(await screen.findByTestId(`chair-menu-${id}`));
    await user.click(await screen.findByTestId(`chair-menu-${id}-${action}`));
  };
  // Restoring takes effect at once, whereas archiving waits for the confirmation that is pressed
  // below.
  await choose('old', 'restore');
  await waitFor(async () => expect(await read('old')).toMatchObject({ archived_at: null }));
  await choose('window', 'archive');
  await user.click(await screen.findByRole('button', { name: 'أرشفة' }));
  await waitFor(async () => expect(await read('window')).toMatchObject({ archived_at: expect.any(String) }));
});

it('hides actions without the permission for them, and says so once', async () => {
  clinic.refused.add('chairs.add');
  await clinic.show(<ChairsPage />);
  // Waiting for a row first gives the next check its meaning: by then the list is drawn, and a
  // missing add button isn't just late.
  await screen.findByTestId('edit-chair-window');
  expect(screen.queryByTestId('add-chair')).toBeNull();
  // `getByTestId` throws on no match and also on several, so this checks for exactly one notice.
  screen.getByTestId('refused-once');

  cleanup();
  // `chairs.add` is still refused, so two permissions are missing now, yet a single notice is
  // expected.
  clinic.refused.add('chairs.edit');
  await clinic.show(<ChairsPage />);
  await screen.findByText('كرسي النافذة');
  expect(screen.queryByTestId(/^(edit-chair|chair-menu)-/)).toBeNull();
  screen.getByTestId('refused-once');

  cleanup();
  clinic.refused.clear();
  await clinic.show(<ChairsPage />);
  await screen.findByTestId('edit-chair-window');
  expect(screen.queryByTestId('refused-once')).toBeNull();
});
