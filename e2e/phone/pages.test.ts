/*
 * Visits the clinic's pages on a phone and waits on each for a text that belongs to it. The walk
 * goes from the main tabs into one patient, from there into one treatment, and then through the
 * settings by address. The order within the tables matters, because some steps carry on from the
 * page that the last entry leaves open.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { type Clinic, openClinic } from '../support/clinic.ts';

let clinic: Clinic;
beforeAll(async () => {
  clinic = await openClinic();
});
afterAll(() => clinic.close());

/** Each tab with a text that stands only there. */
const TABS = {
  'tab-appointments': 'إضافة موعد',
  'tab-tasks': 'تجديد رخصة العيادة',
  'tab-treatments': 'الأحدث إضافةً أولًا',
  'tab-transactions': 'صندوق الدولار',
  'tab-insights': 'ربح العيادة',
  'tab-patients': 'إضافة مريض',
};
/**
 * The treatments stand last because the row menu pressed after this round is on that tab.
 */
const PATIENT_TABS = {
  'patient-tab-documents': 'إضافة ملفات',
  'patient-tab-appointments': 'إضافة موعد',
  'patient-tab-transactions': 'المتبقي',
  'patient-tab-treatments': 'إضافة معالجة',
};
const TREATMENT_TABS = {
  'treatment-tab-lab-work': 'عمل مخبري',
  'treatment-tab-transactions': 'تسجيل نفقة',
  'treatment-tab-notes': 'ملاحظة جديدة',
};
/**
 * Each key is the last part of an address under settings/, unlike the keys of the tables above,
 * which are ids of buttons to press.
 */
const SETTINGS = {
  about: 'رقم الإصدار',
  appearance: 'تخصيص مظهر التطبيق',
  application: 'نظام الأرقام',
  backups: 'نسخة جديدة الآن',
  chairs: 'إضافة كرسي',
  'delete-account': 'يُحذف حسابك',
  'expense-categories': 'إضافة فئة نفقات',
  history: 'سِجِلّ التغييرات',
  'intake-forms': 'إضافة نموذج',
  labels: 'إضافة وسم',
  labs: 'إضافة مخبر',
  'linked-devices': 'مسح رمز QR',
  profile: 'حفظ التغييرات',
  reminders: 'معاينة الرسائل',
  security: 'التحقق بخطوتين',
  services: 'حشوة سن لبني',
  storage: 'قاعدة البيانات',
  support: 'محادثة جديدة',
  team: 'إضافة مستخدم',
  wallets: 'المحافظ الافتراضية',
};

it.each(['android', 'ios'] as const)('shows every page of the clinic on a phone with %s', async (system) => {
  const phone = await clinic.openPhone('owner', { system });
  // Takes one page at a time, since there is a single phone, and in the order in which the table
  // is written. How to reach a page is left to the caller: pressing a tab or opening an address.
  const goThrough = async (pages: Readonly<Record<string, string>>, go: (page: string) => Promise<void>) => {
    for (const [page, text] of Object.entries(pages)) {
      await go(page);
      await phone.sees(text);
    }
  };
  const { rows } = clinic.server.services;
  const [patient] = rows.find('patient_profiles', { first_name: 'جورج', last_name: 'منصور' });
  // Ends on the list of patients, where the next line finds its name. The method is handed over
  // detached from its object, so it must work without `this`.
  await goThrough(TABS, phone.press);
  await phone.press('جورج منصور');
  await goThrough(PATIENT_TABS, phone.press);
  await phone.press('treatment-row-menu');
  await phone.press('تعديل المعالجة');
  await phone.sees('تعديل معالجة');
  await phone.press('إغلاق');
  await phone.leaves('treatment-form');
  // Any treatment of this patient will do; the ids are needed because the next page is opened by
  // address instead of by a press.
  const [treatment] = rows.find('treatments', { patient_profile_id: patient?.id ?? '' });
  await phone.open(`patients/${patient?.id}/treatments/${treatment?.id}`);
  await goThrough(TREATMENT_TABS, phone.press);
  await goThrough(SETTINGS, (page) => phone.open(`settings/${page}`));
  // The clinic's server has answered: the page would tell of a failure otherwise.
  await phone.open('settings/application');
  await phone.press('check-for-updates');
  await phone.sees('لا تتوفر تحديثات جديدة');
  expect(clinic.faults).toEqual([]);
});
