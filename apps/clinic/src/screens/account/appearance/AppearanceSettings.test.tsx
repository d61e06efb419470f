/*
 * Renders the appearance page inside a test clinic and checks what a choice changes: the device's
 * theme, density and font size in shared observables, the colour in the clinic's database. A fresh
 * clinic is opened before each test and closed after it. The observables live at module level and
 * outlive a render, so they are put back by hand. Radios are looked up by their Arabic names
 * within a named group, because the same label, such as the one for automatic, occurs in two
 * groups.
 */
import { fireEvent, screen, within } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { session$ } from '#/library/session/state';
import { makeSession } from '#/library/session/testSession';
import { type DensityMode, densityMode$, type FontSizeMode, fontSizeMode$ } from '#/library/theme/scaling';
import { type ThemeMode, themeMode$ } from '#/library/theme/themeMode';
import { type OrganizationContextValue, OrganizationProvider } from '#/library/user/organizationContext';
import { saveOrganizationPreferences } from '#/library/user/saveOrganizationPreferences';
import { openTestClinic } from '#test/openTestClinic';
import { AppearanceSettings } from './AppearanceSettings';

/**
 * Calls to vi.mock are moved above the imports, so the object its factory reads has to be hoisted
 * with it. Tests change the gender by writing to this object before they render.
 */
const reader = vi.hoisted(() => ({ gender: null as 'female' | 'male' | null }));
vi.mock('#/library/user/useReaderGender', () => ({ useReaderGender: () => reader.gender }));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  session$.set(makeSession('rana'));
  clinic = await openTestClinic();
});
afterEach(async () => {
  await clinic.close();
  // Without these resets a choice made in one test would be the starting value of the next; the
  // font size test counts on starting from md.
  themeMode$.set('system');
  densityMode$.set('auto');
  fontSizeMode$.set('md');
  session$.set(null);
});

const radio = (name: string, group: string) =>
  within(screen.getByRole('radiogroup', { name: group })).getByRole('radio', { name });
const isChosen = (control: HTMLElement) => control.getAttribute('aria-checked') === 'true';

it('applies each choice at once, and tracks it', async () => {
  const user = await clinic.show(<AppearanceSettings />);
  await user.click(radio('داكن', 'السمة'));
  await user.click(radio('مضغوط', 'كثافة الواجهة'));
  const slider = screen.getByRole('slider', { name: 'حجم النص' });
  // One press of the left arrow goes from md to lg, so left means larger text here.
  fireEvent.keyDown(slider, { key: 'ArrowLeft' });
  expect(screen.getByTestId('pref-font-size-value').textContent).toBe('كبير');
  expect([themeMode$.peek(), densityMode$.peek(), fontSizeMode$.peek()]).toEqual(['dark', 'compact', 'lg']);
  // Comparing the whole call list also proves the order and that no further event was sent.
  expect(clinic.track.mock.calls).toEqual([
    ['settings:changed_theme', { mode: 'dark' }],
    ['settings:changed_density', { mode: 'compact' }],
    ['settings:changed_font_size', { mode: 'lg' }],
  ]);
});

it('shows the first choice where an unknown value is stored', async () => {
  themeMode$.set('sepia' as ThemeMode);
  densityMode$.set('airy' as DensityMode);
  // This value reaches the slider as stored, without readChoice, so the slider itself must fall
  // back to its first step.
  fontSizeMode$.set('huge' as FontSizeMode);
  // A colour name is not a hex value, so the first swatch is chosen. A valid hex colour outside
  // the list is kept instead, as a later test shows.
  await saveOrganizationPreferences(clinic.db, 'clinic', { primary_hex_color: 'teal' });
  await clinic.show(<AppearanceSettings />);
  expect(isChosen(radio('تلقائي', 'السمة'))).toBe(true);
  expect(isChosen(radio('تلقائي', 'كثافة الواجهة'))).toBe(true);
  expect(screen.getByTestId('pref-font-size-value').textContent).toBe('صغير جدًا');
  expect(isChosen(within(screen.getByTestId('primary-color')).getAllByRole('radio')[0] as HTMLElement)).toBe(true);
});

it.each([
  ['female', 'اختاري مظهر التطبيق المفضل لديك.'],
  ['male', 'اختر مظهر التطبيق المفضل لديك.'],
  [null, 'اختر مظهر التطبيق المفضل لديك.'],
] as const)('speaks to a reader whose gender is %s', async (gender, text) => {
  // The cleanup leaves this field alone; the table ends with null, which is what the tests below
  // then read.
  reader.gender = gender;
  await clinic.show(<AppearanceSettings />);
  expect(screen.getByText(text)).toBeTruthy();
});

const storedColors = () => clinic.db.selectFrom('organization_preferences').select('primary_hex_color').execute();

it('sets the clinic’s first colour, and changes it', async () => {
  const user = await clinic.show(<AppearanceSettings />);
  const colors = within(screen.getByTestId('primary-color')).getAllByRole('radio');
  for (const [index, color] of [
    [1, '#2563a8'],
    [5, '#b3402f'],
  ] as const) {
    await user.click(colors[index] as HTMLElement);
    // The write finishes some time after the click, hence the polling. Expecting exactly one row
    // both times shows that the second colour replaces the first and adds no row.
    await vi.waitFor(async () => expect(await storedColors()).toEqual([{ primary_hex_color: color }]));
    expect(clinic.track).toHaveBeenLastCalledWith('settings:changed_primary_color', { color });
  }
});

it('keeps a colour that is not among the choices, and says why a member can’t change it', async () => {
  clinic.refused.add('organization_settings.edit');
  await saveOrganizationPreferences(clinic.db, 'clinic', { primary_hex_color: '#FDE68A' });
  await clinic.show(<AppearanceSettings />);
  const colors = within(screen.getByTestId('primary-color')).getAllByRole('radio');
  // The filter must yield the last radio and nothing else: the unlisted colour gets its own swatch
  // at the end, and no listed one is chosen beside it.
  expect(colors.filter(isChosen)).toEqual([colors.at(-1)]);
  expect(colors.every((color) => color.getAttribute('aria-disabled') === 'true')).toBe(true);
  expect(screen.getByText(/ويتطلّب تغييره صلاحية تعديل إعدادات العيادة/)).toBeTruthy();
});

it('hides the clinic’s colour from users without a clinic', async () => {
  await clinic.show(
    <OrganizationProvider value={{ organizationId: null } as OrganizationContextValue}>
      <AppearanceSettings />
    </OrganizationProvider>,
  );
  // Finding a theme radio first shows that the page did render, so the missing colour row below
  // means something.
  expect(radio('داكن', 'السمة')).toBeTruthy();
  expect(screen.queryByTestId('primary-color')).toBeNull();
});
