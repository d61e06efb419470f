/*
 * Fills in a table of forms by keyboard alone: each is opened, typed into field by field, left by
 * Tab to the first control that isn't a field, and sent with Enter. It passes when the server has
 * a matching row and the dialog is gone. One page runs through all the forms in the order of the
 * table, and a form without `at` opens on the page where the one before it ended, so moving or
 * removing an entry can break those after it.
 */
import type { TableName } from '@quorvelane/domain/tables';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, DESKTOP, openClinic } from './support/clinic.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/**
 * One row of the table: the way to the form, what is typed, and what the server must have
 * afterwards.
 */
type Form = {
  /** The address or link of the page where the form is opened, if that isn't the one of the form before. */
  at?: string;
  /** Begins the test id of the button that opens it. */
  open: string;
  /** Where that opens a menu, the item. */
  item?: string;
  /** What is typed into which field, in the order of Tab. */
  type: Readonly<Record<string, string | readonly string[]>>;
  /** The test id of what must be there before Tab leads on. */
  shows?: string;
  /**
   * The table and some columns of the row that must be found there. Columns left out aren't
   * compared, so name enough to tell the row from those that existed before.
   */
  stored: readonly [TableName, object];
};

/**
 * Fixed ids, because the table below is built before there is a server that could assign any.
 */
const PATIENT = '00000000-0000-4000-8000-000000000001';
const TREATMENT = '00000000-0000-4000-8000-000000000002';
const PATIENT_PAGE = `/patients/${PATIENT}`;

/**
 * Selects what a field already holds, so that the typing replaces it instead of adding to it.
 */
const REPLACE = 'Control+a';
/**
 * Strings that are pressed as keys and not typed as text. Enter is missing because `typeInto`
 * treats it separately.
 */
const KEYS = ['Space', REPLACE];
/** More than any form has fields. */
const MOST_STEPS = 40;

/**
 * `Object.entries` keeps this order. The payment for a treatment, for instance, has no `at`
 * because it opens on the treatment's page, which the entry before it has loaded.
 */
const FORMS: Readonly<Record<string, Form>> = {
  'a new patient': {
    at: 'a[href="/patients"]',
    open: 'add-patient-button',
    type: { 'الاسم الأول': 'شهد', ملاحظات: 'حساسية بنسلين' },
    stored: ['patient_profiles', { first_name: 'شهد', note: 'حساسية بنسلين' }],
  },
  'a patient': {
    at: PATIENT_PAGE,
    open: 'patient-edit',
    type: { الكنية: 'الحلبي', ملاحظات: 'تدخّن' },
    stored: ['patient_profiles', { last_name: 'الحلبي', note: 'تدخّن' }],
  },
  'an appointment at a time that is taken, beside which others are offered': {
    open: 'patient-schedule',
    type: { التاريخ: '7/3/2040', الوقت: '1030', ملاحظات: 'مع أمها' },
    shows: 'conflict-alternatives',
    stored: ['patient_appointments', { starts_at: '2040-03-07T07:30:00.000Z', notes: 'مع أمها' }],
  },
  'a new treatment': {
    open: 'add-treatment-button',
    type: { الخدمة: ['Enter', 'قلع سن لبني', 'Enter'], ملاحظات: 'سن متحرّك' },
    stored: ['treatments', { notes: 'سن متحرّك' }],
  },
  'a treatment': {
    at: `${PATIENT_PAGE}/treatments/${TREATMENT}`,
    open: 'treatment-action-edit',
    type: { ملاحظات: 'جلسة ثانية' },
    stored: ['treatments', { notes: 'جلسة ثانية' }],
  },
  'a payment for a treatment': {
    open: 'treatment-action-payment',
    type: { المبلغ: [REPLACE, '7'], ملاحظات: 'نقدًا' },
    stored: ['transactions', { amount: 7, notes: 'نقدًا' }],
  },
  'work of a lab': {
    open: 'treatment-action-lab-work',
    type: { 'الخدمة المخبرية': ['Enter', 'تاج', 'Enter'], ملاحظات: 'لون A2' },
    stored: ['lab_work_items', { notes: 'لون A2' }],
  },
  'a new task': {
    at: 'a[href="/tasks"]',
    open: 'add-task-button',
    type: { 'اسم المهمة': 'جرد القفّازات' },
    stored: ['todos', { description: 'جرد القفّازات' }],
  },
  'a task': {
    open: 'task-edit-',
    type: { 'اسم المهمة': [REPLACE, 'جرد الكمّامات'] },
    stored: ['todos', { description: 'جرد الكمّامات' }],
  },
  'an absence': {
    at: 'a[href="/appointments"]',
    open: 'add-more-button',
    item: 'فترة بلا مواعيد',
    type: { التاريخ: '8/3/2040', السبب: 'مؤتمر في حلب' },
    stored: ['member_blocked_times', { reason: 'مؤتمر في حلب' }],
  },
  'an expense': {
    at: 'a[href^="/transactions"]',
    open: 'record-expense-button',
    type: { المبلغ: '5250', ملاحظات: 'مازوت' },
    stored: ['transactions', { amount: 5250, notes: 'مازوت' }],
  },
  'a payment, with a checkbox beside the button': {
    open: 'take-payment-button',
    type: { المريض: ['Enter', 'ياقوت', 'Enter'], المبلغ: '5', ملاحظات: 'قسط' },
    stored: ['transactions', { notes: 'قسط' }],
  },
  'a recorded payment': {
    open: 'transaction-menu',
    item: 'تعديل',
    type: { المبلغ: [REPLACE, '3'], ملاحظات: [REPLACE, 'صُحّح'] },
    stored: ['transactions', { amount: 3, notes: 'صُحّح' }],
  },
  'a new service': {
    at: '/settings/services',
    open: 'add-service',
    type: { 'اسم الخدمة': 'واقية رياضية', الوصف: 'للملاكمين' },
    stored: ['treatment_types', { name: 'واقية رياضية' }],
  },
  'a category of services': {
    open: 'edit-category-',
    type: { 'اسم الفئة': [REPLACE, 'أسنان الأطفال'] },
    stored: ['treatment_type_categories', { name: 'أسنان الأطفال' }],
  },
  'a label': {
    at: 'a[href^="/settings/labels"]',
    open: 'add-label',
    type: { 'اسم الوسم': 'رياضي' },
    stored: ['patient_profile_labels', { label: 'رياضي' }],
  },
  'a chair': {
    at: 'a[href="/settings/chairs"]',
    open: 'edit-chair-',
    type: { 'اسم الكرسي': [REPLACE, 'كرسي النافذة'] },
    stored: ['chairs', { name: 'كرسي النافذة' }],
  },
  'a lab': {
    at: 'a[href="/settings/labs"]',
    open: 'add-lab',
    type: { 'اسم المخبر': 'مخبر قاسيون', ملاحظات: 'يوصل صباحًا' },
    stored: ['labs', { name: 'مخبر قاسيون', notes: 'يوصل صباحًا' }],
  },
  // The page of the new lab has opened.
  'a service of a lab': {
    open: 'add-lab-service',
    type: { 'اسم الخدمة المخبرية': 'جسر مؤقت', الوصف: 'من الأكريل' },
    stored: ['lab_services', { name: 'جسر مؤقت', description: 'من الأكريل' }],
  },
  'a wallet': {
    at: 'a[href="/settings/wallets"]',
    open: 'add-wallet',
    type: { 'اسم المحفظة': 'صندوق الاستقبال' },
    stored: ['wallets', { name: 'صندوق الاستقبال' }],
  },
  "a currency's own wallet": {
    open: 'rename-wallet-',
    type: { 'اسم المحفظة': [REPLACE, 'الدرج'] },
    stored: ['default_wallet_names', { name: 'الدرج' }],
  },
  "a colleague's role": {
    at: 'a[href^="/settings/team"]',
    // A getter, since `clinic` is still unset when this table is built. It is read only when
    // `openForm` takes the form apart.
    get open() {
      return `member-menu-${clinic.memberOf('doctor').id}`;
    },
    item: 'تغيير الدور',
    type: { مدير: 'Space' },
    stored: ['user_organization_associations', { roles: '["doctor","admin"]' }],
  },
};

/** Where the keyboard is within the open form. */
const readFocus = (page: Page) =>
  page.evaluate(() => {
    // Focus outside a dialog counts as none and gives the name '', so the page behind the form is
    // never mistaken for a field. The name is the `aria-label`, or else the element's text.
    const focused = document.activeElement?.closest('[role=dialog]') && document.activeElement;
    return {
      name: (focused && (focused.getAttribute('aria-label') ?? focused.textContent)) || '',
      isField: Boolean(focused?.matches('input, textarea, [role=combobox], [role=radio], [role=checkbox]')),
    };
  });

const openForm = async (page: Page, { at, open, item }: Form) => {
  // An address is loaded afresh, while a link is clicked within the running app.
  if (at?.startsWith('/')) await page.goto(at);
  else if (at) await page.locator(at).first().click();
  // Matches the beginning of the test id, so that 'task-edit-' finds a button whose id goes on
  // with that of a row. Of several, the first is taken.
  await page.locator(`[data-testid^="${open}"]`).first().click();
  if (item) await page.getByRole('menuitem', { name: item }).click();
  // Keys pressed before the focus is in the form would go to the page behind it.
  await expect.poll(() => readFocus(page)).not.toMatchObject({ name: '' });
};

/** Waits until the focus has moved: a page that is busy takes keys later. */
const moveBy = async (page: Page, key: string) => {
  // Keeps the element itself and not its name, so that a move between two controls of the same
  // name is noticed too.
  const former = await page.evaluateHandle(() => document.activeElement);
  await page.keyboard.press(key);
  await page.waitForFunction((element) => document.activeElement !== element, former);
};

/** Types into the named fields, and leads Tab on to the first control after the last field. */
const typeInto = async (page: Page, { type, shows }: Form) => {
  const { keyboard } = page;
  // Tab only leads forward, so the fields have to be listed in the order in which the form has
  // them.
  for (const [name, keys] of Object.entries(type)) {
    // Takes no step if the field already has the focus. The beginning of the name is enough, as a
    // control may add more, such as its current value.
    for (let steps = 0; !(await readFocus(page)).name.startsWith(name); steps++) {
      // Ends a search that goes round in circles, with the name of the field in the message.
      expect(steps, `Tab leads to no field "${name}"`).toBeLessThan(MOST_STEPS);
      await moveBy(page, 'Tab');
    }
    // Makes a list of a single string: '7' becomes ['7'], and [REPLACE, '7'] stays as it is. For a
    // picker, ['Enter', 'تاج', 'Enter'] opens it, which moves the focus, types the search, and
    // takes the result, which moves the focus again.
    for (const key of [keys].flat()) {
      // Opens a picker, or takes what was found in it.
      if (key === 'Enter') await moveBy(page, key);
      else await (KEYS.includes(key) ? keyboard.press(key) : keyboard.type(key));
    }
  }
  // What appears late may add controls between the last field and the button, so Tab must not run
  // ahead of it.
  if (shows) await page.getByTestId(shows).waitFor();
  // Always one Tab, then more for as long as it lands on fields that the table doesn't name, such
  // as the checkbox beside a button. The first control that is no field must be the one that
  // saves.
  do await moveBy(page, 'Tab');
  while ((await readFocus(page)).isField);
};

it('saves each form by Tab and Enter after its last field', async () => {
  const { rows } = clinic.server.services;
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const { organization_id } = clinic.memberOf('doctor');
  // The patient whom the table opens by address and the payment form finds by name.
  clinic.write('patient_profiles', PATIENT, { organization_id, first_name: 'ياقوت', ...times });
  const treatment = {
    treatment_type_id: rows.find('treatment_types', { name: 'تنظيف وتلميع' })[0]?.id,
    starts_at: now,
  };
  const price = { amount: 25, currency: 'USD' };
  clinic.write('treatments', TREATMENT, { patient_profile_id: PATIENT, ...treatment, ...price, ...times });
  // Takes 7:00 to 8:00 UTC on 7 March 2040. The table types '7/3/2040', day first, and '1030',
  // which is stored as 07:30 UTC. That falls into this hour, so the form has to offer other times.
  clinic.book(PATIENT, '2040-03-07T07:00:00Z', '2040-03-07T08:00:00Z');

  const rana = await clinic.signIn('owner', DESKTOP);
  // The rows written above must be on the device before the first patient page is opened by
  // address.
  await waitForFirstSync(rana);
  for (const [name, form] of Object.entries(FORMS)) {
    await openForm(rana, form);
    await typeInto(rana, form);
    await rana.keyboard.press('Enter');
    const [table, row] = form.stored;
    // Asks the server and not the page, so a change that stays on the device doesn't count as
    // saved.
    await expect.poll(() => rows.find(table, row), { message: `${name} is not stored` }).not.toEqual([]);
    // An old dialog could cover the next button, and `readFocus` would take it for the new form.
    await rana.getByRole('dialog').waitFor({ state: 'detached' });
  }
  expect(clinic.faults).toEqual([]);
});
