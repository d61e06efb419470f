/*
 * Drives the patient list in a browser while reading and writing the rows of the clinic's server
 * directly. One clinic is opened for all tests and closed after the last, so what one test adds is
 * still there for the next. The tests note a count, a position or an address, change something,
 * wait for a sign that the change has arrived, and then compare. The last test adds a second
 * clinic to the same server and stops and restarts it, so the tests have to run one after another.
 */
import { randomUUID } from 'node:crypto';
import { readFile } from 'node:fs/promises';
import type { TableName } from '@quorvelane/domain/tables';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { applyChange } from '../apps/server/src/sync/applyChange.ts';
import { type Clinic, DESKTOP, openClinic, PHONE } from './support/clinic.ts';
import { findMissedByFingers } from './support/findMissedByFingers.ts';
import { restingRow } from './support/restingRow.ts';
import { waitForFirstSync } from './support/waitForFirstSync.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Reads the number of patients, which appears after they do. */
const countOn = async (page: Page) => {
  // Matches only once the element holds something other than white space, so an empty count is
  // waited out instead of being returned and compared.
  const count = page.getByTestId('patient-count').filter({ hasText: /\S/ });
  await count.waitFor();
  return count.textContent();
};
/**
 * The click waits for the row's button to appear, so callers can fill the search or change a
 * filter and call this at once.
 */
const openMenu = (page: Page, patientId: string) => page.getByTestId(`patient-row-ellipsis-${patientId}`).click();

it('filters the list by touch, finds it again as it was left, and acts from a row', async () => {
  const rana = await clinic.signIn('owner', PHONE);
  await waitForFirstSync(rana);
  // Counts are compared as the text that the page shows, not as numbers.
  const everybody = await countOn(rana);
  expect(await findMissedByFingers(rana)).toEqual([]);
  await rana.getByRole('checkbox', { name: 'دفعاتهم غير مستكملة' }).click();
  // The list is filtered some time after the press. Reading once could return the old count, and
  // `debtors` would then equal `everybody`.
  await expect.poll(() => countOn(rana)).not.toBe(everybody);
  const debtors = await countOn(rana);

  // The wheel turns whatever lies under the pointer, so the pointer has to stand over the list
  // first.
  await rana.mouse.move(200, 500);
  await rana.mouse.wheel(0, 1500);
  // The same row is opened and then looked for after the way back, which shows that the list
  // returned to its place and not merely to its filter.
  const row = await restingRow(rana);
  await row.open();
  await rana.getByTestId('patient-edit').waitFor();
  // On a phone the list leaves the document while a patient is open, so its place must be restored
  // and can't just have been kept by an element underneath.
  expect(await rana.getByTestId('patients').count()).toBe(0);
  await rana.getByRole('button', { name: 'رجوع' }).click();
  await row.isWhereItWas();
  expect(await countOn(rana)).toBe(debtors);
  await rana.getByTestId('filter-words').getByText('دفعاتهم غير مستكملة').waitFor();
  expect(await findMissedByFingers(rana)).toEqual([]);
  // A change of tabs is a second way to leave the list, and the filter has to outlast it too.
  await rana.getByTestId('tab-appointments').click();
  await rana.getByTestId('calendar').waitFor();
  await rana.getByTestId('tab-patients').click();
  expect(await countOn(rana)).toBe(debtors);
  await rana.getByRole('button', { name: 'إزالة التصفية' }).click();
  await expect.poll(() => countOn(rana)).toBe(everybody);

  // What a colleague saves comes in at the top, and pushes nothing away that somebody reads.
  await rana.mouse.move(200, 500);
  await rana.mouse.wheel(0, 1500);
  // A new row is noted, because the list was scrolled again after the filter was removed.
  const read = await restingRow(rana);
  const { organization_id } = clinic.memberOf('doctor');
  // The current time in `updated_at` is what brings the patient in at the top, above the row that
  // is being watched.
  const now = new Date().toISOString();
  clinic.add('patient_profiles', { organization_id, first_name: 'فيروز', created_at: now, updated_at: now });
  // Until the count changes, the new patient hasn't arrived, and the row would be in its place for
  // no good reason.
  await expect.poll(() => countOn(rana)).not.toBe(everybody);
  await read.isWhereItWas();

  const { sqlite } = clinic.server.services.store;
  // The inner join leaves out patients without a phone number. That includes the one added above,
  // who has no last name either: in SQLite, joining text with null gives null, and there would be
  // no name to search for.
  const patient = sqlite
    .prepare(
      `select p.id, p.first_name || ' ' || p.last_name as name, n.value as phone from patient_profiles p
      join organizations o on o.id = p.organization_id join patient_phone_numbers n on n.patient_profile_id = p.id
      where o.name = 'عيادة الياسمين' and p.archived_at is null and n.value like '+9639%' limit 1`,
    )
    .get() as Record<'id' | 'name' | 'phone', string>;
  await rana.getByTestId('patient-search').fill(patient.name);
  await openMenu(rana, patient.id);
  // Set before the press, so that the new page's request to WhatsApp is aborted and the test
  // doesn't depend on the network.
  await rana.context().route(/whatsapp/, (route) => route.abort());
  // Waiting starts before the press and is awaited after it; the other way round, a page that
  // opens quickly would be missed.
  const chat = rana.context().waitForEvent('page');
  await rana.getByRole('menuitem', { name: 'واتساب' }).first().click();
  await (await chat).close();

  await openMenu(rana, patient.id);
  await rana.getByRole('menuitem', { name: 'أرشفة المريض' }).click();
  await rana.getByTestId('question-dialog').getByRole('button', { name: 'أرشفة' }).click();
  // The list leaves out archived patients unless asked for them, so the row's disappearance shows
  // that archiving took effect.
  await rana.getByTestId(`patient-row-${patient.id}`).waitFor({ state: 'detached' });
  await rana.getByRole('button', { name: 'الحالة' }).click();
  // Without `exact`, a longer option that contains this word would match as well.
  await rana.getByRole('menuitemcheckbox', { name: 'مؤرشفين', exact: true }).click();
  await rana.keyboard.press('Escape');
  await openMenu(rana, patient.id);
  expect(await rana.getByRole('menuitem', { name: 'تعديل المريض' }).count()).toBe(0);
  await rana.getByRole('menuitem', { name: 'إلغاء أرشفة المريض' }).click();
  // The patient is no longer archived and so doesn't fit the filter for archived ones, which has
  // to go before the row can be found again.
  await rana.getByTestId('clear-patient-filters').click();

  await rana.getByTestId('patient-search').fill(patient.name);
  await openMenu(rana, patient.id);
  // The address must be `tel:` and the stored number unchanged, with its plus sign. As above,
  // waiting begins before the press.
  const call = rana.waitForEvent('request', (request) => request.url() === `tel:${patient.phone}`);
  await rana.getByRole('menuitem', { name: 'اتصال برقم الهاتف' }).first().click();
  await call;

  // A filter that somebody comes back to is in sight, or its patients would seem to be all there are.
  await rana.goto('/patients?gender=f');
  const women = rana.getByTestId('patient-filters').getByRole('button', { name: 'أنثى' });
  // Filters that don't fit overflow to the left in a right-to-left row, where x is negative. A
  // button that isn't drawn has no box, which doesn't pass either, so both cases are polled again.
  await expect.poll(async () => (await women.boundingBox())?.x).toBeGreaterThan(0);
  expect(clinic.faults).toEqual([]);
});

/** The one who was added first, of the clinic's women from 18 to 64. */
const firstAddedWoman = () => {
  // Works out the expected patient from the server's rows, without the page's own filtering and
  // sorting, so that a mistake there can't confirm itself.
  const { organization_id } = clinic.memberOf('doctor');
  // The birth date of somebody who reaches the given age today, as year, month and day in UTC. In
  // this form, comparing dates as text gives their order in time.
  const birthDateAt = (age: number) => {
    const date = new Date();
    date.setFullYear(date.getFullYear() - age);
    return date.toISOString().slice(0, 10);
  };
  // Both limits are birthdays: whoever turns 18 today is included by `<=`, and whoever turns 65
  // today is left out by `>`, which leaves the ages 18 to 64. Archived patients and those without
  // a birth date are dropped first.
  const women = clinic.server.services.rows
    .find('patient_profiles', { organization_id: String(organization_id), gender: 'f' })
    .filter(({ archived_at, date_of_birth }) => !archived_at && date_of_birth)
    .filter(({ date_of_birth }) => String(date_of_birth) <= birthDateAt(18) && String(date_of_birth) > birthDateAt(65));
  // Without a match this is undefined, and the test then waits in vain for a row of that name
  // instead of passing.
  return women.sort((one, other) => String(one.created_at).localeCompare(String(other.created_at)))[0]?.id;
};

it('filters and sorts beside an open patient, exports just that, and opens it anew by its address', async () => {
  const rana = await clinic.signIn('owner');
  await waitForFirstSync(rana);
  // Labels that the application made are offered to whoever asks for them.
  await rana.getByTestId('patient-label-filter-trigger').click();
  // Once this label is there, the labels have loaded, so the missing one below is hidden and not
  // merely late.
  await rana.getByRole('checkbox', { name: 'VIP' }).waitFor();
  const imported = rana.getByRole('checkbox', { name: /^مستورد من جهات الاتصال/ });
  expect(await imported.count()).toBe(0);
  await rana.getByTestId('patient-label-filter-more-options').click();
  await rana.getByRole('menuitemcheckbox', { name: 'إظهار الوسوم التي أضافها التطبيق' }).click();
  await imported.waitFor();
  await rana.keyboard.press('Escape');

  await rana.getByTestId('patient-filter-trigger').click();
  await rana.getByRole('menuitemcheckbox', { name: 'أنثى' }).click();
  await rana.getByRole('menuitemcheckbox', { name: /بالغون/ }).click();
  await rana.keyboard.press('Escape');
  // Either order of the two parameters will do.
  await rana.waitForURL(/gender=f.*ageBands=adults|ageBands=adults.*gender=f/);
  await rana.getByTestId('patient-sort-trigger').click();
  await rana.getByRole('menuitemcheckbox', { name: 'الأقدم إضافةً أولًا', exact: true }).click();
  // Opened in a new tab near the end, which has to show the same count and the same first patient.
  const address = rana.url();
  // A locator looks its element up anew at each use, so this is whichever row stands first at that
  // moment, also after sorting.
  const first = rana.getByTestId('patients').getByRole('link').first();
  // Otherwise the press below would open the first of the former order.
  await expect.poll(() => first.getAttribute('data-testid')).toBe(`patient-row-${firstAddedWoman()}`);
  await first.click();
  await rana.getByTestId('patient-edit').waitFor();
  // Going back closes the calendar first; the next time it asks, and keeps the page with what was typed.
  await rana.getByTestId('patient-edit').click();
  await rana.getByTestId('patient-note').fill('حسّاسية');
  await rana.getByTestId('patient-birth-date-open').click();
  // `goBack` rejects if no navigation finishes within the second. That is ignored here, since the
  // steps after it show whether the page stayed.
  await rana.goBack({ timeout: 1_000 }).catch(() => null);
  // A trial click checks that the button could be pressed, with nothing covering it, but doesn't
  // press it, so the calendar stays closed.
  await rana.getByTestId('patient-birth-date-open').click({ trial: true });
  await rana.goBack({ timeout: 1_000 }).catch(() => null);
  await rana.getByRole('button', { name: 'متابعة التعديل' }).click();
  const question = rana.waitForEvent('dialog');
  // The timer lets `evaluate` return before the reload begins. Otherwise the call would be caught
  // up in the page's question, which is answered only afterwards.
  await rana.evaluate(() => void setTimeout(() => location.reload()));
  // Dismissing the browser's question means staying, so the typed note must still be there.
  await (await question).dismiss();
  expect(await rana.getByTestId('patient-note').inputValue()).toBe('حسّاسية');
  await rana.keyboard.press('Escape');
  await rana.getByRole('button', { name: 'إغلاق دون حفظ' }).click();
  const [women, oldest] = [await countOn(rana), await first.textContent()];

  await rana.getByTestId('patient-options').click();
  const download = rana.waitForEvent('download');
  await rana.getByTestId('export-csv').click();
  const lines = (await readFile(await (await download).path(), 'utf8')).trim().split('\n');
  // Counts lines that begin with a number and a comma, as in `12,` or `"12",`. The header isn't
  // counted, nor is the rest of a note that continues on a new line, unless it begins the same
  // way.
  const exported = lines.filter((line) => /^"?\d+"?,/.test(line)).length;
  expect(women).toContain(new Intl.NumberFormat('ar-SY').format(exported));

  // On a computer, a call copies the number, once the menu has closed.
  await rana.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await rana.locator('[data-testid^="patient-row-ellipsis-"]').first().click();
  await rana.getByTestId('patient-action-phone-0').click();
  // The message comes after the copying, which takes a moment; reading the clipboard sooner could
  // find its former content.
  await rana.getByText('نُسِخ الرقم').waitFor();
  expect(await rana.evaluate(() => navigator.clipboard.readText())).toMatch(/^\+\d+$/);

  const tab = await rana.context().newPage();
  await tab.goto(address);
  await tab.getByTestId('patients').waitFor();
  expect(await countOn(tab)).toBe(women);
  expect(await tab.getByTestId('patients').getByRole('link').first().textContent()).toBe(oldest);

  const search = tab.getByTestId('patient-search');
  // `evaluate` needs the field to exist, so the last check shows that the shortcut leaves it alone
  // on another tab, not that it is gone.
  const hasFocus = () => search.evaluate((field) => field === document.activeElement);
  await tab.keyboard.press('ControlOrMeta+f');
  await expect.poll(hasFocus).toBe(true);
  await tab.getByTestId('tab-tasks').click();
  await tab.keyboard.press('ControlOrMeta+f');
  expect(await hasFocus()).toBe(false);
  expect(clinic.faults).toEqual([]);
});

it('shows whole names and whole lines in narrow places', async () => {
  const rana = await clinic.signIn('owner', DESKTOP);
  await rana.getByText('لم يُختر مريض من القائمة بعد').waitFor();
  const search = rana.getByTestId('patient-search');
  // Where the text begins: right-to-left text starts at the right edge, less the padding. With an
  // edge at 400 and a padding of 36, that is 364. It must not move when something is typed.
  const beginning = () =>
    search.evaluate(
      (field) => field.getBoundingClientRect().right - Number.parseFloat(getComputedStyle(field).paddingRight),
    );
  const before = await beginning();
  await search.fill('عبد الرحمن الخطيب');
  expect(await beginning()).toBe(before);
  // Zero means that nothing of the name is scrolled out of the field.
  expect(await search.evaluate((field) => field.scrollWidth - field.clientWidth)).toBe(0);
  await rana.getByTestId('patient-search-clear').click();

  await rana.getByTestId('patient-label-filter-trigger').click();
  const [labels, list] = await Promise.all(
    ['patient-label-filter', 'patients'].map((id) => rana.getByTestId(id).boundingBox()),
  );
  // Compares right edges, each being x plus width: a panel at 20 that is 300 wide ends at 320, and
  // the list has to reach further.
  expect((labels?.x ?? 0) + (labels?.width ?? 0)).toBeLessThan((list?.x ?? 0) + (list?.width ?? 0));
  await rana.keyboard.press('Escape');

  await rana.getByTestId('patient-filter-trigger').click();
  await rana.getByTestId('patient-filter-overdue').click();
  await rana.keyboard.press('Escape');
  // Each divider that can be seen stands between two amounts of one line; those where a line breaks can't.
  const dividers = () =>
    rana.getByTestId('patients').evaluate((rows) =>
      [...rows.querySelectorAll('[aria-hidden]')].flatMap((mark) => {
        const { x, y, width, height } = mark.getBoundingClientRect();
        // `elementFromPoint` finds nothing outside the window, which is 4000 high below, so marks
        // near its upper and lower ends are left out.
        if (mark.textContent !== '|' || y < 200 || y > 3900) return [];
        const isSeen = document.elementFromPoint(x + width / 2, y + height / 2) === mark;
        const next = mark.nextElementSibling?.getBoundingClientRect();
        // A mark at 500 that is 20 high gives true if the next amount is at 502, and false if it
        // is at 524, on the following line. A mark that something hides gives `cut off` instead.
        return [isSeen ? Math.abs((next?.y ?? 0) - y) < height : 'cut off'];
      }),
    );
  // The window has room for all patients, and gets narrower until a line breaks: what they owe depends on the hour.
  let width = 270;
  // Each poll takes another 10 off the width, starting with 260, and stops at the first width
  // where a line breaks. The two checks after it run at that same width.
  const narrowDown = async () => {
    width -= 10;
    await rana.setViewportSize({ width, height: 4000 });
    // Gives the page time to lay itself out anew before the marks are measured.
    await rana.waitForTimeout(300);
    return dividers();
  };
  await expect.poll(narrowDown).toContain('cut off');
  expect(await dividers()).toContain(true);
  expect(await dividers()).not.toContain(false);
});

it('tells a clinic without patients from one whose patients are still being downloaded', async () => {
  const { services } = clinic.server;
  const { rows, store, accounts } = services;
  const now = new Date().toISOString();
  const times = { created_at: now, updated_at: now };
  const idOf = (member: string) => accounts.findAccount({ email: `${member}@demo.quorvelane.test` })?.id ?? '';
  const organization_id = randomUUID();
  const [yasmin] = rows.find('organizations', { name: 'عيادة الياسمين' });
  store.transaction(() => {
    // Copies an existing clinic, so that columns not named here have usable values, and replaces
    // what must differ.
    rows.write('organizations', { ...yasmin, id: organization_id, name: 'عيادة جديدة', ...times });
    const add = (table: TableName, row: object) => applyChange(services, null, { table, id: randomUUID(), row });
    for (const role of ['owner', 'assistant']) {
      const member = { organization_id, user_id: idOf(role) };
      add('user_organization_associations', { ...member, roles: JSON.stringify([role]), ...times });
    }
    // The assistant may not add patients in the new clinic, which is why no button for it is
    // expected on her page below.
    const refusal = { on: 'patients', action: 'add', effect: 'deny' };
    add('permission_overrides', { organization_id, user_id: idOf('assistant'), ...refusal });
    // Old data is downloaded last, and there is much of it here.
    const notes = 'ملاحظة '.repeat(2_000);
    const past = '2015-03-01T08:00:00.000Z';
    // Each note has 7 times 2,000, or 14,000, characters, so 600 rows make 8.4 million. They
    // belong to the old clinic and keep the first download busy while the new one is looked at.
    for (let index = 0; index < 600; index++) {
      rows.write('transactions', {
        id: randomUUID(),
        organization_id: yasmin?.id,
        kind: 'paid_by_organization_as_expense',
        amount: 1,
        currency: 'USD',
        paid_at: past,
        notes,
        created_at: past,
        updated_at: past,
      });
    }
  });

  const choose = async (page: Page, name: string) => {
    await page.getByTestId('profile-button').click();
    await page.getByRole('menuitemcheckbox', { name }).click();
  };
  const rana = await clinic.firstSignIn('owner');
  // The list of clinics has to arrive before the server stops.
  await rana.getByTestId('profile-button').click();
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة الياسمين' }).waitFor();
  await clinic.server.stop();
  // Chosen with the server stopped, so the download can't finish before the page has been looked
  // at.
  await rana.getByRole('menuitemcheckbox', { name: 'عيادة الياسمين' }).click();
  await rana.getByTestId('initial-sync').waitFor();
  await choose(rana, 'عيادة جديدة');
  // The device has no patients of this clinic yet, but it can't know that there are none, so it
  // must not say so.
  await rana.getByText('نُحضّر بيانات المرضى').waitFor();
  await clinic.server.restart();
  // The long timeout leaves room for the large download that resumes with the restart.
  await rana.getByText('لم تُضِف أي مريض بعدُ').waitFor({ timeout: 60_000 });
  await expect.poll(() => rana.getByTestId('patient-search').isEditable()).toBe(false);

  const huda = await clinic.signIn('assistant', PHONE);
  await choose(huda, 'عيادة جديدة');
  await huda.getByText('لا مرضى لعرضهم بعد').waitFor();
  // Counted only after the text for an empty list is shown, when the page is drawn and a button
  // would be there.
  expect(await huda.getByRole('button', { name: /إضافة مريض/ }).count()).toBe(0);

  await rana.getByTestId('add-first-patient').click();
  await rana.getByTestId('patient-first-name').fill('نجوى');
  await rana.getByTestId('form-save').click();
  await rana.getByText('مريض واحد').waitFor();
  // Reaches the colleague's open page without a reload.
  await huda.getByText('نجوى').waitFor();
  expect(clinic.faults).toEqual([]);
});
