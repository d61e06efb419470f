/*
 * Runs both chair fields inside a form against a test clinic's database, from typing to the saved
 * values. The four chairs added before each test cover a colored one, a plain one, an archived one
 * and one of another clinic. Each test then opens one field with its initial values.
 */
import { screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { openPickerField } from '#test/openPickerField';
import { openTestClinic } from '#test/openTestClinic';
import { ChairComboboxField } from './ChairComboboxField';
import { ChairMultiComboboxField } from './ChairMultiComboboxField';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // Columns in the last argument come after the defaults, so they can replace them, as the other
  // clinic's id does.
  const add = (id: string, name: string, more = {}) =>
    clinic.db
      .insertInto('chairs')
      .values({ id, name, organization_id: 'clinic', ...more } as never)
      .execute();
  await add('second', 'كرسي النافذة', { hex_color: '#0d9488' });
  await add('first', 'كرسي الأشعة');
  await add('old', 'كرسي القبو', { archived_at: '2026-01-01T00:00:00.000Z' });
  await add('elsewhere', 'كرسي الجيران', { organization_id: 'other clinic' });
});
afterEach(() => clinic.close());

const open = (field: ReactNode, initialValues: object) => openPickerField(clinic, 'chair', field, initialValues);

it("finds the clinic's chairs, and clears a chosen one", async () => {
  const { find, saved } = await open(
    <ChairComboboxField<{ chair?: string; chairs?: string[] }> name="chair" testID="chair" />,
    { note: '' },
  );
  // Neither the archived chair nor the other clinic's may be found, though both are in the table.
  for (const missing of ['القبو', 'الجيران']) {
    await find(missing);
    await screen.findByText('لا نتائج مطابقة');
  }
  // Typed without the article and with another last letter than the stored name, so the search has
  // to tolerate both.
  await find('نافذه{Enter}');
  await screen.findByText('كرسي النافذة');
  await find('دون{Enter}');
  await screen.findByText('اختر الكرسي');
  // Clearing leaves an explicit null in the form, not a missing key.
  expect(await saved()).toEqual({ note: '', chair: null });
});

it('says that the chairs could not be read, not that none match', async () => {
  // Without the view the list's query fails, which has to look different from an empty result.
  await clinic.powersync.execute('DROP VIEW chairs');
  const { find } = await open(
    <ChairComboboxField<{ chair?: string; chairs?: string[] }> name="chair" testID="chair" />,
    { note: '' },
  );
  await find('نافذه');
  await screen.findByText('تعذّر عرض القائمة');
});

it('names a chosen chair that was archived since', async () => {
  // The list leaves archived chairs out here, so the name has to come from the separate lookup by
  // id.
  await open(<ChairComboboxField<{ chair?: string; chairs?: string[] }> name="chair" testID="chair" />, {
    chair: 'old',
  });
  await screen.findByText('كرسي القبو (مؤرشف)');
});

it('chooses several chairs at once, and "no chair"', async () => {
  const nullOption = { textValue: 'دون كرسي' };
  const field = (
    <ChairMultiComboboxField<{ chair?: string; chairs?: string[] }>
      name="chairs"
      includeArchived
      nullOption={nullOption}
      testID="chair"
    />
  );
  const { find, saved } = await open(field, { chairs: ['first'] });
  await find('قبو{Enter}');
  await screen.findByLabelText('إزالة كرسي القبو (مؤرشف)');
  await find('دون{Enter}{Escape}');
  await screen.findByLabelText('إزالة دون كرسي');
  // Choices are appended in the order they were made, and the entry for no chair is held as null
  // among the ids.
  expect(await saved()).toEqual({ chairs: ['first', 'old', null] });
});
