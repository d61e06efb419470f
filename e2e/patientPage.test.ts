/*
 * Follows the way from the patient list into a patient and on to a treatment, and checks that each
 * way back leads to the same place with the same filter. Patients are written straight to the
 * server's rows with as many treatments as a test needs, and then appear on the page. Edits made
 * on the page are checked there and, for lab work, in the server's rows as well. The first test is
 * one long path: the treatment picked in its middle is the one that all later steps return to.
 */
import { randomUUID } from 'node:crypto';
import { DAY_MS } from '@quorvelane/domain/durations';
import type { Page } from 'playwright-core';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic, PHONE } from './support/clinic.ts';
import { dataSystemOf } from './support/dataSystemOf.ts';
import { restingTopOf } from './support/restingTopOf.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** A patient with many treatments, every second of them still to be finished. */
const addPatient = (first_name: string, treatments = 24) => {
  const { organization_id } = clinic.memberOf('doctor');
  const patientId = randomUUID();
  const since = new Date(Date.now() - 90 * DAY_MS).toISOString();
  const times = { created_at: since, updated_at: since };
  // Any treatment type will do, as the tests don't look at its name.
  const [service] = clinic.server.services.rows.find('treatment_types', {});
  // The patient was edited just now, and so stands at the top of the list.
  const updated_at = new Date().toISOString();
  // Four lines are enough for the page to cut the note short, which the first test relies on.
  const note = ['يتناول مميّعات الدم.', 'يفضّل الصباح.', 'ضغط الدم مرتفع.', 'حسّاسية من البنسلين.'].join('\n');
  clinic.write('patient_profiles', patientId, { organization_id, first_name, note, created_at: since, updated_at });
  for (let index = 0; index < treatments; index++) {
    // Amounts rise from 100, and starts go back one day at a time, so the treatments have a clear
    // order. Those with an even index have no end and count as ongoing: 12 of the usual 24.
    clinic.write('treatments', randomUUID(), {
      patient_profile_id: patientId,
      treatment_type_id: service?.id,
      amount: 100 + index,
      currency: 'USD',
      starts_at: new Date(Date.now() - (index + 1) * DAY_MS).toISOString(),
      ends_at: index % 2 ? since : null,
      notes: `الجلسة ${index}`,
      ...times,
    });
  }
  return patientId;
};

/**
 * The eight hexadecimal digits and the dash are the beginning of an id. A plain prefix would also
 * match `treatment-row-menu` and throw the counting of rows off.
 */
const treatmentRows = (page: Page) => page.getByTestId(/^treatment-row-[\da-f]{8}-/);

it('leads from a patient to a treatment and back: filters, lab work, and the place in the list', async () => {
  const patientId = addPatient('ياقوتة');
  const rana = await clinic.signIn('owner', PHONE);
  // Labs and their services are downloaded last.
  const system = await dataSystemOf(rana);
  await expect.poll(() => system.evaluate(({ currentStatus }) => currentStatus.isFirstSyncCompleted)).toBe(true);
  await rana.getByTestId('patient-search').fill('ياقوتة');
  await rana.getByTestId(`patient-row-${patientId}`).click();
  await treatmentRows(rana).first().waitFor();

  // A long note doesn't look finished where it is cut.
  await rana.getByText('… المزيد').click();
  await rana.getByText('عرض أقل').click();
  await rana.getByText('… المزيد').waitFor();

  // Each row's status button has a name that begins with these words, so without `exact` it would
  // match as well.
  await rana.getByRole('button', { name: 'حالة المعالجة', exact: true }).click();
  await rana.getByRole('menuitemcheckbox', { name: 'جارية' }).click();
  await rana.keyboard.press('Escape');
  await expect.poll(() => rana.url()).toContain('tStatus=ongoing');
  await rana.getByRole('button', { name: 'حالة المعالجة: جارية' }).first().waitFor();
  // Detached is reached when no finished treatment is left at all, because `first` then finds
  // nothing.
  await rana.getByRole('button', { name: 'حالة المعالجة: منتهية' }).first().waitFor({ state: 'detached' });

  // A treatment that no longer fits the filter leaves the list.
  const row = treatmentRows(rana).first();
  // The id is noted before the status changes. `row` means whichever treatment is first, and so
  // would point to the next one as soon as this one has left.
  const testId = (await row.getAttribute('data-testid')) ?? '';
  await rana.getByRole('button', { name: 'حالة المعالجة: جارية' }).first().click();
  await rana.getByRole('option', { name: 'منتهية' }).click();
  await rana.getByTestId(testId).waitFor({ state: 'detached' });

  await rana.mouse.move(200, 600);
  await rana.mouse.wheel(0, 420);
  const opened = treatmentRows(rana).nth(6);
  // Called for the waiting alone: the list must have stopped moving before the seventh row is read
  // and its menu pressed.
  await restingTopOf(opened);
  const treatmentId = (await opened.getAttribute('data-testid'))?.replace('treatment-row-', '') ?? '';
  await rana.getByTestId('treatment-row-menu').nth(6).click();
  await rana.getByRole('menuitem', { name: 'إضافة عمل مخبري' }).click();
  await rana.getByTestId('lab-work-service').click();
  await rana.getByTestId('lab-work-service-search').fill('تاج زيركون');
  // The option to add a new service stands above the results.
  await rana
    .getByRole('option', { name: /^تاج زيركون/ })
    .first()
    .click();
  await expect.poll(() => rana.getByTestId('lab-work-name').inputValue()).toContain('تاج زيركون');
  await rana.getByTestId('form-save').click();
  await rana.getByTestId('lab-work-form').waitFor({ state: 'detached' });
  // Reads the server's row, so polling it shows that the change was not only drawn on the page but
  // also arrived there.
  const findLabWork = () => clinic.server.services.rows.find('lab_work_items', { treatment_id: treatmentId })[0];
  await expect.poll(findLabWork).toMatchObject({ status: 'to_be_sent_to_lab' });

  const trigger = rana.getByTestId(`lab-work-trigger-${treatmentId}`);
  await trigger.click();
  const statusIn = (name: string) => rana.getByTestId(`lab-work-${treatmentId}`).getByRole('button', { name });
  await statusIn('بانتظار الإرسال للمخبر').click();
  await rana.getByRole('option', { name: 'أُرسل إلى المخبر' }).click();
  await statusIn('أُرسل إلى المخبر').waitFor();
  // Measured after the lab work was unfolded and changed, as both can alter the heights on which
  // the place depends.
  const place = await restingTopOf(trigger);

  const openTreatment = async () => {
    // Beside its status, which is a control of its own.
    await rana.getByTestId(`treatment-row-${treatmentId}`).click({ position: { x: 250, y: 45 } });
    await rana.getByRole('tab', { name: 'ملاحظات' }).waitFor();
  };
  await openTreatment();
  await rana.getByRole('tab', { name: 'الأعمال المخبرية' }).click();
  await rana.getByRole('button', { name: 'أُرسل إلى المخبر' }).click();
  await rana.getByRole('option', { name: 'منتهٍ' }).click();
  // Finishing the work must keep the time at which it was sent to the lab.
  await expect.poll(findLabWork).toMatchObject({ status: 'completed', sent_to_lab_at: expect.any(String) });

  // Shared by the three ways back: the page's own button, the browser's, and a change of tabs. One
  // pixel of difference is allowed for rounding.
  const isAsLeft = async () => {
    await trigger.waitFor();
    expect(Math.abs((await restingTopOf(trigger)) - place)).toBeLessThanOrEqual(1);
    expect(rana.url()).toContain('tStatus=ongoing');
  };
  await rana.getByRole('button', { name: 'رجوع' }).click();
  await isAsLeft();
  await openTreatment();
  await rana.goBack();
  await isAsLeft();
  await rana.getByTestId('tab-appointments').click();
  await rana.getByTestId('calendar').waitFor();
  await rana.getByTestId('tab-patients').click();
  await isAsLeft();
  // A press on the tab that is already active leads to the plain list, without patient or filter.
  await rana.getByTestId('tab-patients').click();
  await rana.waitForURL('/patients');
  expect(clinic.faults).toEqual([]);
});

it('keeps the address with the patient who is shown, also after a change of tabs', async () => {
  const rana = await clinic.signIn('owner');
  const row = (patientId: string) => rana.getByTestId(`patient-row-${patientId}`);
  const [first, second] = [addPatient('فلك', 1), addPatient('قمر', 1)];
  await row(first).click();
  await rana.getByRole('tab', { name: 'المعاملات المالية' }).click();
  // The second patient is chosen while the first one's address still has a tab in it.
  await rana.waitForURL(`/patients/${first}/transactions`);
  await row(second).click();
  await rana.getByRole('heading', { name: 'قمر' }).waitFor();
  // The whole address has to match, so neither the first patient's id nor a leftover
  // `/transactions` would pass.
  await rana.waitForURL(`/patients/${second}`);
});
