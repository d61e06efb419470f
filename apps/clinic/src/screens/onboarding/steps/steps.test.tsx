/*
 * Draws single onboarding steps around a real form and checks what their controls write to it. A
 * small host owns the form, so a step can be taken away and brought back while its values last, as
 * when the user goes back in the wizard. The tests read and set values through a shared variable
 * that the host fills in, so `show` has to come before any of the helpers that use the form.
 */
import { act, screen, within } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { Text } from 'react-native';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { primaryColor$, themeMode$ } from '#/library/theme/themeMode';
import { openTestClinic } from '#test/openTestClinic';
import { type OnboardingForm, type OnboardingValues, useOnboardingForm } from '../form/onboardingForm';
import { AppearanceStep } from './AppearanceStep';
import { BasicsStep } from './BasicsStep';
import { ClinicPreferencesStep } from './ClinicPreferencesStep';

// Vitest lifts this above the imports, so the steps already get the test's list when they load.
vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  session$.set(makeSession('rana'));
  clinic = await openTestClinic();
});
// The session, colour and theme are global state. Without the reset, a dark theme set by one test
// would carry over to the next.
afterEach(async () => {
  await clinic.close();
  primaryColor$.set(null);
  themeMode$.set('system');
  session$.set(null);
});

/**
 * Assigned at each render of the host.
 */
let form: OnboardingForm;
const Host = ({ draw }: { draw: (form: OnboardingForm) => ReactNode }) => {
  form = useOnboardingForm();
  // Hides the step only. The form's hook stays mounted in the host, so the values survive.
  const [isAway, setIsAway] = useState(false);
  return (
    <form.AppForm>
      {!isAway && draw(form)}
      <Text onPress={() => setIsAway(!isAway)}>رجوع</Text>
    </form.AppForm>
  );
};
const show = (draw: (form: OnboardingForm) => ReactNode) => clinic.show(<Host draw={draw} />);
const valuesOf = (...names: (keyof OnboardingValues)[]) => names.map((name) => form.state.values[name]);
/**
 * Wrapped in `act`, so that the step has drawn the change before the next line looks at it.
 */
const set: OnboardingForm['setFieldValue'] = (...change) => act(() => form.setFieldValue(...change));
const isChosen = (control: HTMLElement) => control.getAttribute('aria-checked') === 'true';
const radio = (name: string) => screen.getByRole('radio', { name });

it('keeps form of address and gender in accord, whichever is chosen', async () => {
  const user = await show((form) => <BasicsStep form={form} isDoctor />);
  await user.click(screen.getByTestId('onboarding-first-name-honorific'));
  const options = await screen.findAllByRole('option');
  expect(options.map(({ textContent }) => textContent)).toEqual(['الدكتور', 'الدكتورة', 'السيد', 'السيدة', 'الآنسة']);
  await user.click(screen.getByRole('option', { name: 'الدكتورة' }));
  expect(valuesOf('title', 'gender')).toEqual(['dr', 'female']);
  expect(isChosen(radio('أنثى'))).toBe(true);
  // Without the gender she would be "الدكتور".
  await user.click(radio('أنثى'));
  expect(valuesOf('title', 'gender')).toEqual(['dr', 'female']);

  set('title', 'miss');
  // Each row is the radio pressed, then the title and gender expected, and builds on the row
  // before. The last press clears the gender, since "mrs" tells it anyway.
  const presses = [
    ['ذكر', 'mr', 'male'],
    ['أنثى', 'mrs', 'female'],
    ['أنثى', 'mrs', ''],
  ] as const;
  for (const [name, ...expected] of presses) {
    await user.click(radio(name));
    expect(valuesOf('title', 'gender')).toEqual(expected);
  }
});

it('names the clinic from whose invitation the name was filled in', async () => {
  await show((form) => <BasicsStep form={form} prefilledFromClinic="عيادة النور" />);
  expect(screen.getByText('من دعوة «عيادة النور»')).toBeTruthy();
});

it('limits a name to the length that is stored, and says under the field when it is missing', async () => {
  const user = await show((form) => <BasicsStep form={form} />);
  const first = screen.getByTestId('onboarding-first-name');
  await user.click(first);
  // Far beyond the limit: of 10,000 letters, 100 are kept.
  await user.paste('ن'.repeat(10_000));
  expect(form.state.values.firstName).toHaveLength(100);
  await user.clear(first);
  await act(() => form.handleSubmit());
  // The message has to lie within an alert, so that screen readers announce it.
  expect((await screen.findByText('الاسم الأول مطلوب')).closest('[role="alert"]')).toBeTruthy();
});

it('shows the device’s current theme', async () => {
  themeMode$.set('dark');
  await show((form) => <AppearanceStep form={form} showPrimaryColor gender={null} />);
  expect(isChosen(radio('داكن'))).toBe(true);
});

it('applies the new clinic’s colour at once', async () => {
  const user = await show((form) => <AppearanceStep form={form} showPrimaryColor gender={null} />);
  // The second colour on offer.
  await user.click(within(screen.getByTestId('onboarding-color')).getAllByRole('radio')[1] as HTMLElement);
  // The colour goes both to the app's theme and to the form, which holds it for the clinic.
  expect([primaryColor$.peek(), form.state.values.primaryHexColor]).toEqual(['#2563a8', '#2563a8']);
});

it('keeps at least one currency, and says which one is the default', async () => {
  const user = await show((form) => <ClinicPreferencesStep form={form} />);
  const press = (name: string) => user.click(screen.getByRole('checkbox', { name }));
  // Without a country there are no currencies to choose from.
  expect(screen.queryByText('العملات')).toBeNull();
  set('country', 'SY');
  set('enabledCurrencies', ['SYP_adjusted2026', 'USD']);
  await screen.findByText('العملات');
  // The labels come in the order of the enabled currencies, so they needn't be written out here.
  const [pounds = '', dollars = ''] = screen.getAllByRole('checkbox').map(({ ariaLabel }) => ariaLabel ?? '');
  await press(pounds);
  // Dollars are the last currency left by now, so this press has no effect.
  await press(dollars);
  expect(form.state.values.enabledCurrencies).toEqual(['USD']);
  await press(pounds);
  // A currency that is switched on again goes to the end. Dollars therefore stay first, and are
  // named as the default.
  expect(form.state.values.enabledCurrencies).toEqual(['USD', 'SYP_adjusted2026']);
  expect(screen.getByText(`الافتراضية الآن: ${dollars}`)).toBeTruthy();
});

it('begins with the country’s digits, and keeps chosen ones until the country changes', async () => {
  const user = await show((form) => <ClinicPreferencesStep form={form} />);
  // Makes the change while the step is unmounted, so the step has to deal with it when it mounts
  // again.
  const goAwayAndBack = async (change: () => void) => {
    await user.click(screen.getByText('رجوع'));
    change();
    await user.click(screen.getByText('رجوع'));
    await screen.findByText('تفضيلات العيادة');
  };
  const numbering = () => form.state.values.numberingSystem;
  await goAwayAndBack(() => set('country', 'SY'));
  expect(numbering()).toBe('arab');
  await user.click(radio('الأرقام الغربيّة'));
  // A change of something other than the country must not undo the user's choice.
  await goAwayAndBack(() => set('clinicName', 'عيادة النور'));
  expect(numbering()).toBe('latn');
  // A new country does undo it: "latn" gives way to that country's own digits.
  await goAwayAndBack(() => set('country', 'EG'));
  expect(numbering()).toBe('arab');
});
