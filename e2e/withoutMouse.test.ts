/*
 * Drives the clinic's pages, mostly from the keyboard, and then looks up the stored rows, so that
 * a journey counts as done once its data is there. One clinic, opened before the first test and
 * closed after the last, serves all three; each journey has a patient of its own, which keeps its
 * lookups apart. The first walks to its controls with `reach` and `press`, which wait for what
 * they need. The other two hand their keys to a typist without such waits between them, and the
 * last compares a form filled that way with one filled step by step.
 */
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { middleOf } from './support/middleOf.ts';
import { onlyInChromium } from './support/onlyInChromium.ts';
import { typistOn } from './support/typistOn.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * Taken from Playwright's own signature, so that a misspelled role fails when types are checked
 * and not after a long wait.
 */
type Role = Parameters<Page['getByRole']>[0];

/** More than any page has controls before its rows. */
const MOST_STEPS = 150;

/** Presses a key until the control with this role and exactly this name has the focus. */
const reach = async (page: Page, role: Role, name: string | RegExp, key = 'Tab') => {
  // `exact` counts for a string only: a regular expression such as /^ياقوت/ still matches a name
  // that goes on after it.
  const control = page.getByRole(role, { name, exact: true });
  await control.waitFor();
  const hasFocus = () => control.evaluate((element) => element === document.activeElement);
  // The focus is checked before each press, so a control that has it already gets no key, and the
  // walk stops on the control instead of one step past it.
  for (let steps = 0; steps < MOST_STEPS && !(await hasFocus()); steps++) await page.keyboard.press(key);
  // The loop also ends when its steps run out, so the focus is asked for once more to tell the two
  // endings apart.
  expect(await hasFocus(), `The keyboard reaches no ${role} "${name}"`).toBe(true);
};
const press = async (page: Page, role: Role, name: string | RegExp, key?: string) => {
  // An omitted `key` arrives here as undefined, which makes `reach` fall back to Tab.
  await reach(page, role, name, key);
  await page.keyboard.press('Enter');
};

it('books, finishes a treatment and takes its payment without a mouse, by what a screen reader tells', async () => {
  const { rows } = clinic.server.services;
  const times = { created_at: '2026-01-05T08:00:00Z', updated_at: '2026-01-05T08:00:00Z' };
  const { organization_id } = clinic.memberOf('doctor');
  const patient_profile_id = clinic.add('patient_profiles', { organization_id, first_name: 'ياقوت', ...times });
  const treatment_type_id = rows.find('treatment_types', { name: 'تنظيف وتلميع' })[0]?.id;
  // It has a start but no end, so it counts as running: the button below says so, and `ends_at`
  // can show later that it was finished.
  const treatment = { treatment_type_id, amount: 25, currency: 'USD', starts_at: times.created_at, ...times };
  const treatmentId = clinic.add('treatments', { patient_profile_id, ...treatment });

  const rana = await clinic.signIn('owner', DESKTOP);
  await waitForFirstSync(rana);
  await reach(rana, 'searchbox', 'بحث');
  await rana.keyboard.type('ياقوت');
  await press(rana, 'link', /^ياقوت/);

  await press(rana, 'button', 'موعد جديد');
  await rana.getByRole('dialog', { name: 'موعد جديد: ياقوت', exact: true }).waitFor();
  await press(rana, 'button', 'حفظ');
  await rana.getByRole('dialog').waitFor({ state: 'detached' });
  // Polled, because the dialog may be gone before the server has the row. The length also rules
  // out a visit that was booked twice.
  await expect.poll(() => rows.find('patient_appointments', { patient_profile_id })).toHaveLength(1);

  await press(rana, 'button', 'حالة المعالجة: جارية، تنظيف وتلميع');
  await rana.getByRole('option', { name: 'منتهية' }).waitFor();
  // A fixed number of presses, which depends on the order of the options: one more option ahead of
  // "منتهية" would need another ArrowDown.
  for (const key of ['ArrowDown', 'ArrowDown', 'Enter']) await rana.keyboard.press(key);
  await expect.poll(() => rows.read('treatments', treatmentId)?.ends_at).toBeTruthy();

  await press(rana, 'button', 'خيارات: تنظيف وتلميع');
  await rana.getByRole('menu', { name: 'خيارات: تنظيف وتلميع', exact: true }).waitFor();
  // Within a menu the arrows move the focus, so they take the place of Tab here.
  await press(rana, 'menuitem', 'قبض دفعة', 'ArrowDown');
  await rana.getByRole('dialog', { name: /^إضافة دفعة مالية: ياقوت/ }).waitFor();
  await reach(rana, 'textbox', 'المبلغ');
  await rana.keyboard.type('25');
  await press(rana, 'button', 'حفظ');
  // Matching against an array compares its length too: exactly one payment, with the typed text
  // "25" stored as a number.
  await expect.poll(() => rows.find('transactions', { patient_profile_id })).toMatchObject([{ amount: 25 }]);
  expect(clinic.faults).toEqual([]);
});

onlyInChromium('stores what is typed, however slow the computer is and whatever still loads', async () => {
  const { rows } = clinic.server.services;
  const rana = await clinic.signIn('owner', DESKTOP);
  await waitForFirstSync(rana);
  // Beside other journeys the computer is slow by itself, and a form that takes ten seconds to open drops what waits.
  const type = await typistOn(rana, { slowdown: 3 });
  /** Opens a form by its button, and types at once. */
  const fill = async (page: string, button: string, ...keys: string[]) => {
    await rana.getByRole('navigation').getByRole('link', { name: page }).click();
    // Focused but not pressed: the Enter that opens the form goes out with the other keys, so
    // nothing waits for the form between opening it and typing.
    await rana.getByRole('button', { name: button, exact: true }).focus();
    await type('Enter', ...keys);
  };

  // The two Tabs after the phone number pass over one control on the way to the date of birth.
  const names = ['سناء', 'Tab', 'القباني', 'Tab', '0933444555', 'Tab', 'Tab'];
  const others = ['5/3/1990', ...Array(5).fill('Tab'), 'حساسية بنسلين', 'Tab', 'Enter'];
  await fill('المرضى', 'إضافة مريض', ...names, ...others);
  const patients = () => rows.find('patient_profiles', { first_name: 'سناء', last_name: 'القباني' });
  // The day comes first in what is typed: 5/3/1990 is the fifth of March, stored as 1990-03-05.
  await expect.poll(patients).toMatchObject([{ date_of_birth: '1990-03-05', note: 'حساسية بنسلين' }]);
  const patient_profile_id = patients()[0]?.id;
  // Read once, without polling: the number has to be there as soon as its patient is. The leading
  // zero of 0933444555 has given way to +963.
  expect(rows.find('patient_phone_numbers', { patient_profile_id })).toMatchObject([{ value: '+963933444555' }]);

  // "1030" is read as 10:30, which is 07:30 in UTC at three hours' difference; 0 hours and 45
  // minutes then give the end, 08:15.
  const moment = ['7/3/2040', 'Tab', '1030', 'Tab', '0', 'Tab', '45', 'Tab', 'تنظيف', 'Tab', 'Enter'];
  await fill('المواعيد', 'إضافة موعد', 'سناء القباني', 'Enter', ...Array(4).fill('Tab'), ...moment);
  const appointment = { starts_at: '2040-03-07T07:30:00.000Z', ends_at: '2040-03-07T08:15:00.000Z', notes: 'تنظيف' };
  await expect.poll(() => rows.find('patient_appointments', { patient_profile_id })).toMatchObject([appointment]);

  // A hand that is on the mouse already presses "save" before a busy page has taken the last letters.
  await fill('المعاملات المالية', 'تسجيل نفقة');
  // The button's place is measured while the form is open, since the click below has to come
  // without looking for the button first.
  const save = await middleOf(rana.getByTestId('form-save'));
  await rana.keyboard.press('Escape');
  await rana.getByRole('dialog').waitFor({ state: 'detached' });
  const typeLate = await typistOn(rana, { slowdown: 3, isBusy: true });
  // Enter opens the form again because closing it has put the focus back on its button.
  await typeLate('Enter', '5250', 'Tab', 'Tab', 'Tab', 'مازوت');
  // A click at bare coordinates goes out at once, whereas a click on a locator would first wait
  // until the button is ready and so hide a lost letter.
  await rana.mouse.click(save.x, save.y);
  await expect.poll(() => rows.find('transactions', { notes: 'مازوت' })).toMatchObject([{ amount: 5250 }]);
  expect(clinic.faults).toEqual([]);
});

const FIELDS = 'input, textarea, button, [role=combobox], [role=radio]';

/** What a form holds, with ">" before the field that has the focus. */
const readForm = (page: Page) =>
  page.locator(`[role=dialog] :is(${FIELDS})`).evaluateAll((fields) =>
    fields.map((field) => {
      // `join` writes null and undefined as nothing, so an unchecked kind of control without a
      // value gives " label  ", and the focused one begins with ">".
      const { ariaLabel, ariaChecked, value } = field as HTMLInputElement;
      return [field === document.activeElement ? '>' : '', ariaLabel, ariaChecked, value].join(' ');
    }),
  );

onlyInChromium('takes keys that come before a form has opened as it takes them later', async () => {
  const { rows } = clinic.server.services;
  const { id: memberId, organization_id } = clinic.memberOf('assistant');
  const times = { created_at: '2026-01-05T08:00:00Z', updated_at: '2026-01-05T08:00:00Z' };
  const treatmentId = clinic.add('treatments', {
    patient_profile_id: clinic.add('patient_profiles', { organization_id, first_name: 'لؤلؤة', ...times }),
    treatment_type_id: rows.find('treatment_types', { name: 'تنظيف وتلميع' })[0]?.id,
    assigned_organization_member_id: memberId,
    assigned_organization_member_profit_share: 0.5,
    amount: 200,
    // The clinic has one wallet for it, so that there is nothing to choose from.
    currency: 'EUR',
    starts_at: times.created_at,
    ...times,
  });
  const rana = await clinic.signIn('owner', DESKTOP);
  await waitForFirstSync(rana);
  const typeAtOnce = await typistOn(rana, { isInOneGo: true });
  // Fills the form twice with the same keys, first slowly as the model and then in one go, and
  // expects equal fields and equal focus. It leaves the second form open, so the caller has to
  // close or save it.
  const compare = async (reachOpener: () => Promise<void>, ...keys: string[]) => {
    await reachOpener();
    await rana.keyboard.press('Enter');
    // The slow round begins once a field has the focus; otherwise the model itself would depend on
    // how fast the form opens.
    await rana.locator('[role=dialog] :is(input, [role=combobox]):focus').waitFor();
    // What begins with a Latin capital is pressed as a key, such as "Shift+Tab"; all else is typed
    // as text. A text with such a beginning would be taken for a key.
    for (const key of keys) await (/^[A-Z]/.test(key) ? rana.keyboard.press(key) : rana.keyboard.type(key));
    // The name of a chosen colleague can come after the form: until then, a field that can be emptied looks empty.
    const isNamed = (form: string[]) => !form.some((field) => form.includes(` تفريغ${field}`));
    // An empty field "X" reads " X  " and its clearing button " تفريغ X  ", which is the field's
    // text with the word put before it. Finding that pair means that the name is still to come;
    // with a value in the field the two no longer fit.
    await expect.poll(async () => isNamed(await readForm(rana))).toBe(true);
    const expected = await readForm(rana);
    await leave();
    await reachOpener();
    await typeAtOnce('Enter', ...keys);
    await expect.poll(() => readForm(rana)).toEqual(expected);
  };
  const leave = async () => {
    await rana.keyboard.press('Escape');
    // The question comes up because something was typed. For an untouched form Escape is enough,
    // and this click would wait in vain.
    await rana.getByRole('button', { name: 'إغلاق دون حفظ' }).click();
    await rana.getByRole('dialog').waitFor({ state: 'detached' });
  };
  // Returns a function, because `compare` has to go to the opener twice.
  const button = (page: string, name: string) => async () => {
    await rana.getByRole('navigation').getByRole('link', { name: page }).click();
    await rana.getByRole('button', { name, exact: true }).focus();
  };

  await compare(
    button('المرضى', 'إضافة مريض'),
    'سناءة',
    'Backspace',
    ...Array(5).fill('Tab'),
    'ArrowDown',
    'Shift+Tab',
  );
  await leave();
  // Shift+Tab goes back to the first field, so the last word shows whether the text there is
  // treated alike in both rounds.
  await compare(button('المهام', 'مهمة جديدة'), 'اتصال', 'Tab', 'سطر', 'Enter', 'سطر', 'Shift+Tab', 'موعد');
  await leave();
  await rana.goto(`/transactions/members/${memberId}/treatments`);
  const openMenu = async () => {
    await rana.getByTestId(`member-treatment-menu-${treatmentId}`).press('Enter');
    // The next Enter goes to whatever has the focus, so it has to wait until the menu has moved it
    // to this item.
    await rana.getByRole('menuitem', { name: 'تسجيل سلفة' }).and(rana.locator(':focus')).waitFor();
  };
  await compare(openMenu, '50', 'Tab', '1/1', 'Tab', 'سلفة', 'Tab');
  // The last Tab of `compare` has left the focus on the button that saves. The slow round was
  // discarded, so the one stored row comes from the keys typed in one go.
  await typeAtOnce('Enter');
  await expect.poll(() => rows.find('transactions', { treatment_id: treatmentId })).toMatchObject([{ amount: 50 }]);
  expect(clinic.faults).toEqual([]);
});
