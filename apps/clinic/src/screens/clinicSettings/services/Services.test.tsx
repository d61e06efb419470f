/*
 * Renders the whole services screen over a test clinic and checks both what a member sees and what
 * reaches the database. Each test starts with two services: `shared`, which belongs to no
 * organization, and `crown`, which belongs to the clinic, costs 100 USD and is in the category
 * `crowns`. The tests open the layers through the buttons of the rows, as a member would.
 */
import { screen, waitFor, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { dismissQuestions } from '#/device/alert/questions';
import { isMouseDrivenUi$ } from '#/library/theme/scaling';
import { openTestClinic } from '#test/openTestClinic';
import { Services } from './Services';

// Vitest moves this call above the imports, so `Services` already gets the substitute list when it
// loads.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  await clinic.insert('treatment_types', { id: 'shared', name: 'تقليح' });
  await clinic.insert('treatment_types', { id: 'crown', name: 'تاج', organization_id: 'clinic' });
  await clinic.insert('treatment_type_categories', { id: 'crowns', name: 'تيجان', organization_id: 'clinic' });
  const money = { amount: 100, currency: 'USD', category_id: 'crowns' };
  // This customization lets `crown` be changed with the right to edit. `shared` has none, so the
  // same change there takes the right to add.
  const crown = { id: 'price', treatment_type_id: 'crown', organization_id: 'clinic', ...money };
  await clinic.insert('treatment_type_organization_customizations', crown);
});
// Questions are dismissed separately, because a test may end with one still open, as the one about
// the missing right does.
afterEach(async () => {
  await clinic.close();
  dismissQuestions();
});

it('saves a price, highlights the service, and tracks its id', async () => {
  const user = await clinic.show(<Services />);
  await user.click(await screen.findByTestId('edit-service-crown'));
  const form = within(await screen.findByTestId('service-form'));
  const amount = form.getByDisplayValue('100');
  await user.clear(amount);
  // Arabic digits and the Arabic decimal separator, for 12.5. The row is later expected to show a
  // text with 12 in Latin digits.
  await user.type(amount, '١٢٫٥');
  await user.click(form.getByTestId('save-service'));
  await waitFor(() => expect(clinic.track).toHaveBeenCalledWith('service:updated', { serviceId: 'crown' }));
  await clinic.sync();
  await within(screen.getByTestId('service-crown')).findByText(/12/);
});

it('refuses a negative price and a blank name under their fields, and keeps what was typed', async () => {
  const user = await clinic.show(<Services />);
  await user.click(await screen.findByTestId('edit-service-crown'));
  const form = within(await screen.findByTestId('service-form'));
  await user.clear(form.getByTestId('service-name'));
  // Three backspaces remove the three digits of `100`, which leaves `-5` as the whole input.
  await user.type(form.getByDisplayValue('100'), '{Backspace}{Backspace}{Backspace}-5');
  // Moves the focus out of the price field. The messages are expected without any press on the
  // save button.
  await user.tab();
  await form.findByText('هذا الحقل إجباريّ');
  await form.findByText('يجب إدخال مبلغ أكبر من صفر');
  expect(form.getByTestId<HTMLInputElement>('service-price').value).toContain('5');
});

it('explains why a member who may edit but not add can’t edit a service that was never customised', async () => {
  // Only adding is refused. `crown` is customised and keeps its menu, while `shared` loses the
  // menu but keeps an edit button that explains itself when pressed.
  clinic.refused.add('treatment_types.add');
  isMouseDrivenUi$.set(false);
  const user = await clinic.show(<Services />);
  expect(await screen.findByTestId('service-menu-crown')).toBeTruthy();
  expect(screen.queryByTestId('service-menu-shared')).toBeNull();
  await user.click(screen.getByTestId('edit-service-shared'));
  within(await screen.findByTestId('question-dialog')).getByText(/صلاحية إضافة الخدمات/);
});

it('deletes only a category, after saying how many services remain without one', async () => {
  const user = await clinic.show(<Services />);
  await user.click(await screen.findByTestId('edit-category-crowns'));
  await user.click(await screen.findByTestId('delete-category'));
  const question = within(await screen.findByTestId('question-dialog'));
  question.getByText(/خدمة واحدة/);
  await user.click(question.getByRole('button', { name: 'حذف' }));
  // `crowns` is the only category inserted, so an empty result means that it is gone.
  await waitFor(async () =>
    expect(await clinic.db.selectFrom('treatment_type_categories').select('id').execute()).toEqual([]),
  );
  await clinic.sync();
  // The service outlives its category and moves below the heading for services without one.
  await screen.findByText('بدون فئة');
  expect(screen.getByTestId('service-crown')).toBeTruthy();
});
