/*
 * Runs the services step against a test clinic's database, from ticking services to the rows that
 * are in use afterwards. Each visit unmounts and mounts the step, so whatever reappears comes from
 * `onboardingServicesMemory` and not from component state. The background changes of the public
 * services are mocked, and the tests only check which of them was asked for. `goOn` submits
 * through the handle and `footer` reads the last state reported for the surrounding screen's
 * button.
 */
import { MAX_TEXT_LENGTH } from '@quorvelane/domain/tables';
import { act, cleanup, screen, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { TOO_LONG_ERROR } from '#/components/forms/validators';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { createBuildServicesQuery } from '#/records/services/list/createBuildServicesQuery';
import { onboardingServicesMemory } from '#/records/services/publicServices/onboardingServicesMemory';
import * as publicServices from '#/records/services/publicServices/setPublicServicesInBackground';
import { openTestClinic } from '#test/openTestClinic';
import { ServicesPresetStep } from './ServicesPresetStep';

// Replaces the whole module, so no background work outlasts a test; the calls are still recorded.
vi.mock('#/records/services/publicServices/setPublicServicesInBackground', () => ({
  hidePublicServicesInBackground: vi.fn(),
  showPublicServicesInBackground: vi.fn(),
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
const handleRef: { current: { submit: () => unknown } | null } = { current: null };
const onSaved = vi.fn();
const onFooterChange = vi.fn();

beforeEach(async () => {
  clinic = await openTestClinic();
  // Country and enabled currencies are what the suggestions are based on. The first currency is
  // also the one that services added by the user get.
  await clinic.insert('organizations', { id: 'clinic', country: 'SY' });
  await clinic.insert('organization_preferences', {
    id: 'preferences',
    organization_id: 'clinic',
    enabled_currencies: '["SYP_adjusted2026","USD"]',
  });
  // Forgets the calls of earlier tests, as the mocks are created once for the whole file.
  vi.clearAllMocks();
});
afterEach(async () => {
  await clinic.close();
  // This memory doesn't belong to the clinic that was just closed. Left in place, the next test
  // would open with the rows of this one.
  onboardingServicesMemory.clear('owner', 'clinic');
});

const visit = async () => {
  cleanup();
  const user = await clinic.show(
    <UserProvider value={{ userId: 'owner' } as UserContextValue}>
      <ServicesPresetStep {...{ handleRef, onSaved, onFooterChange }} organizationId="clinic" gender="female" />
    </UserProvider>,
  );
  // Waits until the sections are there, because the submit handle is null before that.
  await screen.findByTestId('services-prevention');
  return user;
};
const goOn = () => act(async () => void (await handleRef.current?.submit()));
/**
 * Unticked services are archived rather than deleted, so archived rows have to be left out to see
 * what the clinic offers.
 */
const inUse = async () =>
  (await createBuildServicesQuery('clinic')(clinic.db).execute()).filter(({ archived }) => !archived);
const footer = () => onFooterChange.mock.lastCall?.[0];

it('saves what was chosen, shows it again on return, and archives what is unticked then', async () => {
  let user = await visit();
  // Nothing is ticked and nothing was saved before, so there is nothing to go on with.
  expect(footer()).toEqual({ nextLabel: 'إضافة الخدمات', isNextDisabled: true, busy: false });
  await user.click(screen.getByTestId('service-cleaning'));
  // Only the prevention section starts open; the fields of others can be reached after a press on
  // their heading.
  await user.click(screen.getByTestId('services-restorative'));
  await user.click(screen.getByTestId('service-composite'));
  await user.clear(screen.getByTestId('service-price-composite'));
  // Typed in Arabic digits on purpose: the amount has to arrive as the number 3000.
  await user.type(screen.getByTestId('service-price-composite'), '٣٠٠٠');
  await user.click(screen.getByTestId('add-service-restorative'));
  await user.type(screen.getByPlaceholderText('اسم الخدمة'), 'ترميم مؤقت');
  // The 3 are the cleaning, the composite filling and the service added by hand.
  expect(footer()).toEqual({ nextLabel: 'إضافة 3 خدمات', isNextDisabled: false, busy: false });

  // Back and on again, without saving.
  user = await visit();
  // The added service counts in both numbers: 2 are ticked, and the 4 are three proposals and the
  // added one.
  expect(screen.getByTestId('services-restorative').textContent).toContain('2 من 4');
  await goOn();
  expect(onSaved).toHaveBeenCalledTimes(1);
  expect(publicServices.hidePublicServicesInBackground).toHaveBeenCalledWith('clinic', { userId: 'owner' });
  // Covers three origins of a price: left empty, suggested and kept, and typed over. Sorting makes
  // the check independent of the order in the database.
  expect((await inUse()).map(({ name, amount }) => [name, amount]).sort()).toEqual([
    ['ترميم مؤقت', null],
    ['تنظيف وتلميع', 1500],
    ['حشوة تجميلية كمبوزيت', 3000],
  ]);

  user = await visit();
  await user.click(screen.getByTestId('service-cleaning'));
  await goOn();
  // Three were in use, and unticking one archives just that one.
  expect(await inUse()).toHaveLength(2);

  user = await visit();
  await user.click(screen.getByTestId('services-restorative'));
  await user.click(screen.getByTestId('service-composite'));
  await user.click(screen.getByLabelText('حذف ترميم مؤقت'));
  // What was added before can go again, all of it.
  expect(footer()).toMatchObject({ nextLabel: 'متابعة', isNextDisabled: false });
  await goOn();
  expect(await inUse()).toEqual([]);
  // Asked for once in the whole test, by the save that left the clinic without services.
  expect(publicServices.showPublicServicesInBackground).toHaveBeenCalledTimes(1);
});

it('shows a service that was ticked and unticked again as unticked on return', async () => {
  const user = await visit();
  await user.click(screen.getByTestId('service-cleaning'));
  expect(screen.getByTestId('services-prevention').textContent).toContain('1 من 2');
  // Brings the form back to how it began, so it is no longer dirty. The unticked state must be
  // remembered all the same, or the tick from before would return.
  await user.click(screen.getByTestId('service-cleaning'));
  await visit();
  expect(screen.getByTestId('services-prevention').textContent).toContain('0 من 2');
});

it('drops an added service without a name, and keeps the prices of those after it', async () => {
  const user = await visit();
  await user.click(screen.getByTestId('add-service-prevention'));
  await user.click(screen.getByTestId('add-service-prevention'));
  const [name] = screen.getAllByPlaceholderText('اسم الخدمة');
  // Two presses leave a single row, as the first was still without a name. A nameless row doesn't
  // make the step ready to save either.
  expect(screen.getAllByPlaceholderText('اسم الخدمة')).toHaveLength(1);
  expect(footer()).toMatchObject({ isNextDisabled: true });
  await user.type(name as HTMLElement, 'أولى');
  await user.click(screen.getByTestId('add-service-prevention'));
  // Typed without a click: the name of a newly added service has the focus already.
  await user.keyboard('ثانية');
  const [, price] = screen.getAllByPlaceholderText('السعر');
  await user.type(price as HTMLElement, '70');
  // The second service moves from the first place among the added ones to that of the deleted one,
  // and its price of 70 must move along.
  await user.click(screen.getByLabelText('حذف أولى'));
  await goOn();
  expect(await inUse()).toMatchObject([{ name: 'ثانية', amount: 70, currency: 'SYP_adjusted2026' }]);
});

it('opens the closed section of a service whose name is too long, and says so there', async () => {
  const user = await visit();
  const section = () => screen.getByTestId('services-restorative');
  await user.click(section());
  await user.click(screen.getByTestId('add-service-restorative'));
  await user.click(screen.getByPlaceholderText('اسم الخدمة'));
  // One character more than is allowed, pasted at once instead of typed key by key.
  await user.paste('ا'.repeat(MAX_TEXT_LENGTH + 1));
  // As on a phone, where presses leave the focus in the name: it shows no error yet.
  await act(async () => section().click());
  expect(section().getAttribute('aria-expanded')).toBe('false');
  await goOn();
  await screen.findByText(TOO_LONG_ERROR);
  await waitFor(() => expect(section().getAttribute('aria-expanded')).toBe('true'));
  expect(onSaved).not.toHaveBeenCalled();
});

it('keeps the step, its rows and an explanation when nothing could be saved', async () => {
  const user = await visit();
  await user.click(screen.getByTestId('service-cleaning'));
  // Makes the database refuse each new service until the trigger is dropped, so the save fails
  // although the form is valid.
  await clinic.powersync.execute(
    `CREATE TEMP TRIGGER full BEFORE INSERT ON ps_data__treatment_types BEGIN SELECT raise(ABORT, 'disk full'); END`,
  );
  await goOn();
  await screen.findByText(/تعذّر حفظ الخدمات.*حاولي/);
  expect(onSaved).not.toHaveBeenCalled();
  await clinic.powersync.execute('DROP TRIGGER full');
  await goOn();
  await waitFor(() => expect(onSaved).toHaveBeenCalledTimes(1));
  // Exactly one row: the failed attempt left none behind that the second would have doubled.
  expect(await inUse()).toHaveLength(1);
});
