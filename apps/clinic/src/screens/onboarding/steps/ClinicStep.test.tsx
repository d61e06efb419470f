import { act, screen, waitFor } from '@testing-library/react';
import type { ComponentProps } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { systemLocale$ } from '#/library/locale/deviceLocale';
import { openTestClinic } from '#test/openTestClinic';
import { type OnboardingForm, type OnboardingValues, useOnboardingForm } from '../form/onboardingForm';
import type { ClinicLocationRow } from '../location/ClinicLocationRow';
import { ClinicStep } from './ClinicStep';
import { suggestedCityToApply } from './suggestedCityToApply';

/**
 * Created with `vi.hoisted` because `vi.mock` factories are moved above the imports and could not
 * reach an ordinary constant yet.
 */
const device = vi.hoisted(() => ({ DOMAIN: 'net', timeZone: 'Europe/Berlin' }));
// Keeps the real module except for two getters. They read `device` on each access, so a test can
// change the domain or time zone after the module was loaded.
vi.mock('#/library/environment/environment', async (importOriginal) =>
  Object.defineProperties(
    { ...(await importOriginal<object>()) },
    { DOMAIN: { get: () => device.DOMAIN }, timeZone: { get: () => device.timeZone } },
  ),
);
const service = vi.hoisted(() => ({ hints: vi.fn(), getUser: vi.fn() }));
vi.mock('#/library/api/trpc', () => ({ trpc: { onboarding: { hints: { query: service.hints } } } }));
vi.mock('#/library/session/supabase', () => ({
  supabase$: { peek: () => ({ auth: { getUser: service.getUser } }) },
}));
/**
 * Holds the latest `onChange` of the replaced map row; calling it plays the part of somebody who
 * picks or removes a place.
 */
let changeLocation: ComponentProps<typeof ClinicLocationRow>['onChange'];
vi.mock('../location/ClinicLocationRow', () => ({
  ClinicLocationRow: ({ onChange, error }: ComponentProps<typeof ClinicLocationRow>) => {
    changeLocation = onChange;
    // Shows the error only, which is what the test of server errors looks for.
    return <Text>{error}</Text>;
  },
}));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  Object.assign(device, { DOMAIN: 'net', timeZone: 'Europe/Berlin' });
  service.hints.mockReset().mockResolvedValue({});
  // By default nobody's account can be read and the hints are empty, so each test adds just the
  // signals it needs.
  service.getUser.mockReset().mockRejectedValue(new Error('offline'));
  systemLocale$.set('de-DE');
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

let form: OnboardingForm;
function Host({ draft }: { draft?: Partial<OnboardingValues> }) {
  form = useOnboardingForm({ initialValues: draft });
  return (
    <form.AppForm>
      <ClinicStep form={form} />
    </form.AppForm>
  );
}
/**
 * Joins the currencies because their order matters: the first is the default.
 */
const placeOf = () => {
  const { country, city, enabledCurrencies } = form.state.values;
  return [country, city, enabledCurrencies.join()];
};
const signedInWith = (account: object) => service.getUser.mockResolvedValue({ data: { user: account }, error: null });
/**
 * Opens the picker, types into its search field and takes the highlighted item with Enter.
 */
const choose = async (user: Awaited<ReturnType<typeof clinic.show>>, testID: string, typed: string) => {
  await user.click(screen.getByTestId(testID));
  await user.type(await screen.findByTestId(`${testID}-search`), typed);
  await user.keyboard('{Enter}');
};

// Each row removes the signal that won before. The confirmed phone number beats the connection's
// 'JO', and the city of 'JO' isn't taken for 'SY'; the same number unconfirmed loses to the
// connection; with neither, Baghdad's time zone gives 'IQ'.
it.each([
  ['رقم هاتفك', { phone: '963944123456', phone_confirmed_at: 'x' }, { country: 'JO', city: 'عمّان' }, 'SY', ''],
  ['موقع اتصالك بالإنترنت', { phone: '963944123456' }, { country: 'JO', city: 'عمّان' }, 'JO', 'عمّان'],
  ['المنطقة الزمنية لجهازك', null, new Error('no answer'), 'IQ', ''],
])('suggests the place by the most trusted signal: %s', async (sign, account, hints, country, city) => {
  device.timeZone = 'Asia/Baghdad';
  if (account) signedInWith(account);
  if (hints instanceof Error) service.hints.mockRejectedValue(hints);
  else service.hints.mockResolvedValue(hints);
  await clinic.show(<Host />);
  await screen.findByText(`اقترحناها من ${sign}`);
  expect(placeOf().slice(0, 2)).toEqual([country, city]);
});

it('lets a clinic in Damascus be opened from Berlin, and in a town that no list knows', async () => {
  const user = await clinic.show(<Host />);
  await waitFor(() => expect(service.hints).toHaveBeenCalled());
  // Nothing pointed to a country, so the city has to wait for one.
  expect(screen.getByTestId('onboarding-city').getAttribute('aria-disabled')).toBe('true');
  await choose(user, 'onboarding-country', 'سور');
  expect(placeOf()).toEqual(['SY', '', 'SYP_adjusted2026,USD']);
  // The spaces around the name are deliberate: the typed text is trimmed before it is offered as
  // an item.
  await choose(user, 'onboarding-city', ' عين الفيجة ');
  expect(placeOf()[1]).toBe('عين الفيجة');
  await choose(user, 'onboarding-country', 'مصر');
  // A new country empties the city and replaces the currencies.
  expect(placeOf()).toEqual(['EG', '', 'EGP,USD']);
});

it.each<[string, Partial<OnboardingValues>]>([
  ['', {}],
  [', also after a journey from Jordan', { country: 'JO', city: 'إربد', enabledCurrencies: ['JOD'] }],
])('names the one country that the Syrian service has, and asks nobody where it is%s', async (_name, draft) => {
  device.DOMAIN = 'sy';
  await clinic.show(<Host draft={draft} />);
  // In the second row, the draft's Jordanian city and currency must give way too, although a
  // country had been chosen.
  await waitFor(() => expect(placeOf()).toEqual(['SY', '', 'SYP_adjusted2026,USD']));
  expect(screen.getByText('سوريا')).toBeTruthy();
  expect(screen.queryByTestId('onboarding-country')).toBeNull();
  expect(service.hints).not.toHaveBeenCalled();
  expect(screen.queryByText(/اقترحناها/)).toBeNull();
});

it('clears the server’s errors on the place once a part of it changes', async () => {
  const user = await clinic.show(<Host />);
  await choose(user, 'onboarding-country', 'سور');
  // Puts errors where the server's would be. This comes after the country is chosen, because that
  // choice would clear them.
  act(() => {
    for (const name of ['country', 'location'] as const)
      form.setFieldMeta(name, (meta) => ({
        ...meta,
        isTouched: true,
        isBlurred: true,
        errorMap: { ...meta.errorMap, onServer: `خطأ ${name}` },
      }));
  });
  await screen.findByText('خطأ country');
  expect(screen.getByText('خطأ location')).toBeTruthy();
  await choose(user, 'onboarding-city', 'حلب');
  await waitFor(() => expect(screen.queryByText('خطأ country')).toBeNull());
  // Only the city was changed, yet the location's error goes as well: the place is judged as a
  // whole.
  expect(form.getFieldMeta('location')?.errorMap.onServer).toBeUndefined();
});

it('locks country and city to the place on the map, until that is removed', async () => {
  const user = await clinic.show(<Host />);
  const isLocked = () =>
    ['onboarding-country', 'onboarding-city'].map((id) => screen.getByTestId(id).getAttribute('aria-disabled'));
  await choose(user, 'onboarding-country', 'سور');
  const point = { latitude: 32.56, longitude: 36.01, altitude: null, source: 'map' } as const;
  act(() => changeLocation({ ...point, country: 'JO', city: 'الرمثا' }));
  expect(placeOf()).toEqual(['JO', 'الرمثا', 'JOD,USD']);
  expect(isLocked()).toEqual(['true', 'true']);
  // With both fields locked, the explanation appears once rather than under each.
  expect(screen.getAllByText('تتبع الموقع المحدَّد على الخريطة.')).toHaveLength(1);
  // A place without a known city locks the country alone; null below means that the attribute is
  // absent.
  act(() => changeLocation({ ...point, country: 'JO', city: null }));
  expect(isLocked()).toEqual(['true', null]);
  act(() => changeLocation(null));
  // Removing the place unlocks the fields but keeps what it had filled in.
  expect(placeOf()).toEqual(['JO', 'الرمثا', 'JOD,USD']);
  expect(isLocked()).toEqual([null, null]);
});

// Each row overrides one of the values country 'SY', city '' and location null, and null means
// that nothing is filled in. For the location its mere presence counts, hence the empty object.
it.each([
  ['an empty city', {}, 'حمص'],
  ['one that was chosen', { city: 'حلب' }, null],
  ['a place on the map', { location: {} as never }, null],
  ['another country', { country: 'JO' }, null],
])('fills in the suggested city only if nothing else was chosen: %s', (_name, values, city) => {
  const suggestion = { country: { country: 'SY', signal: 'ip' }, city: 'حمص' } as const;
  expect(suggestedCityToApply({ country: 'SY', city: '', location: null, ...values }, suggestion)).toBe(city);
});
