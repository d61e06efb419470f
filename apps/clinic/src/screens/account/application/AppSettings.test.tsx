/*
 * Runs the settings page against a test clinic with a real database and checks the clinic's
 * formats, the offline switch and the page without a clinic. The formats are asserted twice over:
 * as columns of the one preferences row, and as the radios checked on screen. Clicks are followed
 * by waitFor where the result passes through the database. The offline switch changes an
 * observable directly and is checked right after the click.
 */
import { screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import { isOfflineModeAllowed$ } from '#/library/session/offline';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { openTestClinic } from '#test/openTestClinic';
import { AppSettings } from './AppSettings';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The formats are shown for this organization's locale. With no preference stored, it leads to
  // the western digits in DEFAULTS.
  await clinic.insert('organizations', { id: 'clinic', locale: 'ar_SY' });
});
afterEach(() => {
  // This observable is shared by all tests of the file, and one of them switches it off. Returning
  // the promise of close makes the runner wait for it.
  isOfflineModeAllowed$.set(true);
  return clinic.close();
});

const show = async () => {
  const user = await clinic.show(
    <Suspense>
      <AppSettings />
    </Suspense>,
  );
  // The example is the last part of the clinic's section, so once it is found the four choices can
  // be queried. A user without a clinic never gets it, which is why the last test renders the page
  // itself.
  await screen.findByTestId('tooth-numbering-example');
  return user;
};

/**
 * Lists the test ids of the checked radios in page order. The WhatsApp choice belongs to the
 * device and is filtered out.
 */
const chosen = () =>
  screen
    .getAllByRole('radio', { checked: true })
    .map((radio) => radio.getAttribute('data-testid'))
    .filter((id) => !id?.startsWith('whatsapp'));

/**
 * Both lists follow the order of the page: digits, currency, hours, teeth. They are compared with
 * the checked radios as whole arrays, so moving a setting on the page means moving its entry here.
 */
const CHOICES = ['numbering-system-arab', 'currency-display-compact', 'hour-cycle-h24', 'tooth-numbering-uns'];
const DEFAULTS = [
  'numbering-system-latn',
  'currency-display-standard',
  'hour-cycle-follow_device',
  'tooth-numbering-iso_3950',
];

it('stores each choice for the whole clinic, in one row that leaves the other settings unset', async () => {
  const user = await show();
  // The samples use western digits.
  expect(chosen()).toEqual(DEFAULTS);
  // A single choice comes first, to show that the row is created with the other columns null and
  // not filled with the defaults then on screen.
  await user.click(screen.getByTestId('hour-cycle-h24'));
  const readRows = () => clinic.db.selectFrom('organization_preferences').selectAll().execute();
  await waitFor(async () =>
    expect(await readRows()).toMatchObject([
      { organization_id: 'clinic', hour_cycle: 'h24', numbering_system: null, currency_display_preference: null },
    ]),
  );
  // Clicks the hour cycle a second time as well. The array expected below has one element, so a
  // second row would fail the test.
  for (const choice of CHOICES) await user.click(screen.getByTestId(choice));
  await waitFor(async () =>
    expect(await readRows()).toMatchObject([
      {
        hour_cycle: 'h24',
        numbering_system: 'arab',
        currency_display_preference: 'compact',
        tooth_numbering_system: 'uns',
      },
    ]),
  );
  await clinic.sync();
  await waitFor(() => expect(chosen()).toEqual(CHOICES));
});

it('says so when a choice could not be stored', async () => {
  const user = await show();
  // Only the next transaction throws, which is the one started by the click below.
  vi.spyOn(clinic.db, 'transaction').mockImplementationOnce(() => {
    throw new Error('disk full');
  });
  await user.click(screen.getByTestId('hour-cycle-h24'));
  await waitFor(() => expect(toasts$.get()).toMatchObject([{ id: 'not-changed', tone: 'error' }]));
  // The radios follow what is stored, so after the failed write the default is still the checked
  // one.
  expect(chosen()).toEqual(DEFAULTS);
});

it('treats unknown values as the default', async () => {
  await clinic.insert('organization_preferences', {
    id: 'preferences',
    organization_id: 'clinic',
    hour_cycle: 'beats',
    numbering_system: 'roman',
    currency_display_preference: 'rounded',
    tooth_numbering_system: 'runes',
  });
  await show();
  expect(chosen()).toEqual(DEFAULTS);
});

it('shows the clinic’s choices as read-only, with the reason, to members who may not change them', async () => {
  clinic.refused.add('organization_settings.edit');
  await show();
  // The text is part of the fallback that ClinicPreferences passes to useRefusalText.
  expect(screen.getByTestId('clinic-preferences-refusal').textContent).toContain('ليس لديك صلاحية');
  expect(chosen()).toEqual(DEFAULTS);
  for (const choice of CHOICES) expect(screen.getByTestId(choice).getAttribute('aria-disabled')).toBe('true');
});

it('turns offline mode off at once, and on only after a warning', async () => {
  const user = await show();
  // The switch exists only in the web variant of OfflineMode, so that is the variant tested here.
  const toggle = () => user.click(screen.getByRole('switch', { name: 'العمل دون اتصال' }));
  const isOn = () => screen.getByRole('switch', { name: 'العمل دون اتصال' }).getAttribute('aria-checked');
  await toggle();
  expect([isOn(), isOfflineModeAllowed$.peek()]).toEqual(['false', false]);

  await toggle();
  await user.click(await screen.findByRole('button', { name: 'إلغاء' }));
  // Cancelling leaves the mode off and sends no event: the list below still holds just the one
  // from switching it off.
  expect(isOn()).toBe('false');
  expect(clinic.track.mock.calls).toEqual([['settings:disabled_offline_mode']]);

  await toggle();
  await user.click(await screen.findByRole('button', { name: 'تفعيل' }));
  expect([isOn(), isOfflineModeAllowed$.peek()]).toEqual(['true', true]);
  expect(clinic.track).toHaveBeenLastCalledWith('settings:enabled_offline_mode');
});

it('works for users without a clinic', async () => {
  await clinic.show(
    <OrganizationProvider value={{ organizationId: null } as OrganizationContextValue}>
      <AppSettings />
    </OrganizationProvider>,
  );
  expect(screen.getByRole('switch', { name: 'العمل دون اتصال' })).toBeTruthy();
});
