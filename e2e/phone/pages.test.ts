import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Each with something that stands only there. */
const TABS = {
  'tab-appointments': 'إضافة موعد',
  'tab-tasks': 'تجديد رخصة العيادة',
  'tab-treatments': 'الأحدث إضافةً أولًا',
  'tab-transactions': 'صندوق الدولار',
  'tab-insights': 'ربح العيادة',
  'tab-patients': 'إضافة مريض',
};
const PATIENT_TABS = {
  'patient-tab-documents': 'التقاط صورة',
  'patient-tab-appointments': 'إضافة موعد',
  'patient-tab-transactions': 'المتبقي',
  'patient-tab-treatments': 'إضافة معالجة',
};

it.each(['android', 'ios'] as const)('shows every page of the clinic on a phone with %s', async (system) => {
  const phone = await clinic.openPhone('owner', { system });
  for (const [tab, text] of Object.entries(TABS)) {
    await phone.press(tab);
    await phone.sees(text);
  }
  // A Tuesday, before Syria moved its clocks for good: the day would have the name and number of the one before.
  await phone.open('appointments?day=2021-01-05');
  await phone.sees('الثلاثاء');
  await phone.press('tab-patients');
  await phone.press('جورج منصور');
  for (const [tab, text] of Object.entries(PATIENT_TABS)) {
    await phone.press(tab);
    await phone.sees(text);
  }
  await phone.press('collapsed-patient-menu');
  await phone.press('تعديل');
  await phone.sees('تعديل مريض');
  expect(clinic.faults).toEqual([]);
});
