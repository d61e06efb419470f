/*
 * Tests the service picker inside a real form, with a test clinic's database behind it. Each test
 * starts with one stored service, opens the picker, and works it by keyboard and clicks as a user
 * would. What was chosen is read from the text of the field and from the calls of `onChoose`; what
 * was saved is read from the database.
 */
import { screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EnhancedForm } from '#/components/forms/fieldKit/EnhancedForm';
import { openTestClinic } from '#test/openTestClinic';
import { submitAddOrEditService } from './form/submitAddOrEditService';
import { ServiceComboboxField } from './ServiceComboboxField';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await submitAddOrEditService(clinic.db, {
    values: { name: 'حشوة', amount: 30, currency: 'USD', unit: 'tooth' },
    organizationId: 'clinic',
  });
});
afterEach(() => clinic.close());

const onChoose = vi.fn();
const open = async (chosen?: string) => {
  // The mock is shared by all tests, so its calls are cleared before each opening; otherwise the
  // exact counts would include earlier tests.
  onChoose.mockReset();
  const user = await clinic.show(
    <EnhancedForm initialValues={{ service: chosen }} onSubmit={() => {}}>
      <ServiceComboboxField<{ service?: string }> name="service" onChoose={onChoose} testID="service" />
    </EnhancedForm>,
  );
  await user.click(screen.getByTestId('service'));
  return user;
};
const shown = () => screen.getByTestId('service').textContent;

it('finds a service in any spelling, and calls `onChoose` with its price, but not again for the same service', async () => {
  const user = await open();
  // The first row adds a new service.
  await user.type(await screen.findByTestId('service-search'), 'حَشوه{ArrowDown}{Enter}');
  // Opens the list again and presses Enter without typing. The count below proves that this
  // doesn't call `onChoose` a second time.
  await user.click(screen.getByTestId('service'));
  await user.type(await screen.findByTestId('service-search'), '{Enter}');
  expect(onChoose).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ treatment_type_name: 'حشوة', amount: 30, currency: 'USD', unit: 'tooth' }),
  );
  expect(shown()).toBe('حشوة');
});

it('finds the service that was changed longest ago in a list of any length', async () => {
  // The 200 others were all changed later, so the wanted service comes last by date. A search
  // through just the most recent ones would miss it.
  const crowns = Array.from({ length: 200 }, (_, index) => ({ id: `${index}`, name: 'تاج', updated_at: '2026' }));
  await clinic.db
    .insertInto('treatment_types')
    .values([...crowns, { id: 'old', name: 'قلع', updated_at: '2020' }] as never)
    .execute();
  const user = await open();
  await clinic.sync();
  await user.type(await screen.findByTestId('service-search'), 'قل{ArrowDown}{Enter}');
  expect(shown()).toBe('قلع');
});

it.each([
  ['تاج', 'تاج'],
  ['التاج', 'تاج'],
  ['تاج م', 'تاج معدني'],
  ['زيركون تاج', 'إزالة تاج زيركون'],
])('lists the best match for %j first', async (typed, best) => {
  const names = ['إزالة تاج زيركون', 'تاج معدني', 'تاج'];
  // The dates run against the expected order: the exact match is the oldest with 2027, and the
  // longest name the newest with 2029. Sorting by date alone would therefore fail the first three
  // cases.
  await clinic.db
    .insertInto('treatment_types')
    .values(names.map((name, index) => ({ id: name, name, updated_at: `202${9 - index}` })) as never)
    .execute();
  const user = await open();
  await clinic.sync();
  // No arrow key is pressed, so the best match itself must be what Enter chooses.
  await user.type(await screen.findByTestId('service-search'), `${typed}{Enter}`);
  expect(shown()).toBe(best);
});

it('adds a service with a new category from within the picker, and chooses it', async () => {
  const user = await open();
  // No stored service has this name, so Enter takes the row that adds one, and the typed text
  // becomes the name in its form.
  await user.type(await screen.findByTestId('service-search'), 'تاج زيركون{Enter}');
  await user.type(await screen.findByTestId('service-price'), '140');
  await user.click(screen.getByTestId('service-category'));
  await user.type(await screen.findByTestId('service-category-search'), '{Enter}');
  // The spaces around the name are typed on purpose; the category is expected without them.
  await user.type(await screen.findByTestId('category-name'), ' تعويضات {Enter}');
  // The new category has to be selected in the service's form before that is saved, or the service
  // could be stored without it.
  await waitFor(() => expect(screen.getByTestId('service-category').textContent).toBe('تعويضات'));
  await user.click(screen.getByTestId('save-service'));
  await waitFor(() => expect(shown()).toBe('تاج زيركون'));
  // Only the price was typed; the currency comes from the form.
  expect(onChoose).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ amount: 140, currency: 'USD' }));
  const categories = await clinic.db.selectFrom('treatment_type_categories').selectAll().execute();
  expect(categories).toMatchObject([{ name: 'تعويضات', organization_id: 'clinic' }]);
  expect(onChoose.mock.calls[0]?.[0]).toMatchObject({ category_id: categories[0]?.id });
});

it('keeps the form open until the new service is saved', async () => {
  const user = await open();
  await user.type(await screen.findByTestId('service-search'), 'تاج{Enter}');
  // The error is thrown once. The second click on save reaches the real transaction again.
  vi.spyOn(clinic.db, 'transaction').mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  await user.click(await screen.findByTestId('save-service'));
  await screen.findByText(/تعذّر الحفظ/);
  // The typed name must survive the failure, so that saving again needs no new input.
  expect(screen.getByTestId<HTMLInputElement>('service-name').value).toBe('تاج');
  await user.click(screen.getByTestId('save-service'));
  await waitFor(() => expect(shown()).toBe('تاج'));
});

it('offers no new service without the right to add one', async () => {
  // This refuses the right that the field asks for before it offers the row for a new service.
  // Without that row, Enter on an empty search chooses the first stored service.
  clinic.refused.add('treatment_types.add');
  const user = await open();
  await user.type(await screen.findByTestId('service-search'), '{Enter}');
  expect(shown()).toBe('حشوة');
});

it('names a chosen service that is no longer offered', async () => {
  // There is no condition, so the clinic's only service is archived and leaves the list of
  // choices.
  await clinic.db.updateTable('treatment_type_organization_customizations').set({ archived: 1 }).execute();
  const [service] = await clinic.db.selectFrom('treatment_types').select('id').execute();
  await open(service?.id);
  // Checked right after opening, when the name may not be loaded yet: the bare id must not be
  // shown in its place.
  expect(shown()).not.toContain(service?.id);
  await waitFor(() => expect(shown()).toBe('حشوة'));
});
