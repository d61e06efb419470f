/*
 * Pins the exact texts of `formatFieldValue` in the locale `ar-SY`, mostly as a table of column,
 * value and expected text. The later tests add what a value can't tell by itself, namely names,
 * the row and the tooth numbering, and then move the device to another time zone. Several cases
 * expect the value back unchanged, which is the rule for text that the formatter doesn't
 * recognise.
 */
import { expect, it, vi } from 'vitest';
import { formatFieldValue } from './formatFieldValue';

/**
 * Has the 8-4-4-4-12 form by which the formatter knows an id, so without a name it must become
 * "غير معروف".
 */
const ID = '6f1c0a9e-1111-4222-8333-444455556666';
/**
 * Takes the column as `table.column`. Without surroundings the formatter's own defaults apply: no
 * names, no row and ISO 3950 numbering.
 */
const format = (column: string, value: unknown, surroundings = {}) => {
  const [table = '', field = ''] = column.split('.');
  return formatFieldValue(table, field, value, 'ar-SY', surroundings);
};

// Neighbouring cases show where a rule ends. `2026-03-01` is a date in `date_of_birth` but plain
// text in `note`, an `end_date` is told one day earlier, and month 13 comes back as it was.
it.each<[column: string, value: unknown, text: string]>([
  ['lab_services.unit', null, 'للخدمة كلّها'],
  ['lab_services.unit', '', 'للخدمة كلّها'],
  ['lab_services.unit', 'tooth', 'لكلّ سن أو قطعة'],
  ['treatment_type_organization_customizations.unit', 'tooth', 'لكلّ سن'],
  ['patient_profiles.note', null, 'لا يوجد'],
  ['patient_profiles.note', '', ''],
  ['patient_profiles.note', '2026-03-01', '2026-03-01'],
  ['patient_profiles.date_of_birth', '1990-03-01', '١ آذار ١٩٩٠'],
  ['member_blocked_times.start_date', '2026-03-01', '١ آذار ٢٠٢٦'],
  ['member_blocked_times.end_date', '2026-03-02', '١ آذار ٢٠٢٦'],
  ['todos.due_date', '2026-13-01', '2026-13-01'],
  ['todos.due_date', '2026-03-01T10:00:00.000Z', '2026-03-01T10:00:00.000Z'],
  ['todos.due_at', 1200, '١٬٢٠٠'],
  ['todos.due_at', 'soon', 'soon'],
  ['organization_work_schedules.ends_at', '23:59:00', 'منتصف الليل'],
  ['user_organization_associations.roles', ['owner', 'doctor', 'nurse'], 'مالك، طبيب، nurse'],
  ['transactions.kind', 'paid_by_patient_as_credit', 'إيداع رصيد'],
  ['transactions.kind', 'of_a_newer_server', 'of_a_newer_server'],
  ['payment_groups.kind', 'credit_conversion', 'تحويل إلى رصيد المريض'],
  ['wallets.kind', 'cash_box', 'صندوق نقدي'],
  ['patient_appointments.status', 'no_show', 'لم يحضر'],
  ['patient_appointment_status_events.to_status', 'cancelled', 'ملغى'],
  ['lab_work_items.status', 'cancelled', 'ملغى'],
  ['organizations.simulation', 'copy', 'عيادة مستنسخة'],
  ['organizations.location_source', 'gps', 'موقع الجهاز'],
  ['organization_preferences.enabled_currencies', '{USD,"EUR"}', 'دولار أمريكي، يورو'],
  ['organization_preferences.enabled_currencies', ['USD', 'EUR'], 'دولار أمريكي، يورو'],
  ['organization_preferences.enabled_currencies', [], ''],
  ['wallets.currency', 'USD', 'دولار أمريكي'],
  // Values that would otherwise be shown as "true", an id or JSON.
  ['treatment_type_organization_customizations.archived', true, 'نعم'],
  ['organization_preferences.reminders_enabled', false, 'لا'],
  ['patient_profiles.gender', 'f', 'أنثى'],
  ['patient_profiles.org_local_id', '1179-ب', '١١٧٩-ب'],
  ['permission_overrides.on', 'own_transactions', 'معاملاته المالية'],
  ['treatments.assigned_organization_member_profit_share', 0.4, '٤٠٪\u061c'],
  ['patient_profile_labels.hex_color', '#3b82f6', 'أزرق'],
  ['patient_appointments.assigned_chair_id', ID, 'غير معروف'],
  ['patient_phone_numbers.value', '+963933345678', '\u2066+963933345678\u2069'],
  [
    'form_template_versions.questionnaire_json',
    '{"item":[{"text":"أدوية","item":[{"text":"منذ متى؟"}]}]}',
    'أدوية\nمنذ متى؟',
  ],
  [
    'filled_forms.response_json',
    { item: [{ text: 'حساسية', answer: [{ valueBoolean: true }] }, { text: 'فارغ' }] },
    'حساسية: نعم',
  ],
  [
    'filled_forms.response_json',
    {
      item: [
        { text: 'آخر زيارة', answer: [{ valueDate: '2026-03-05' }] },
        { text: 'كم مرة؟', answer: [{ valueInteger: 3 }] },
        { text: 'الشكوى', answer: [{ valueString: 'ألم' }] },
      ],
    },
    'آخر زيارة: ٥ آذار ٢٠٢٦\nكم مرة؟: ٣\nالشكوى: ألم',
  ],
  ['filled_forms.response_json', '{broken', 'لا يوجد'],
  ['organization_preferences.of_a_newer_server', { some: 'record' }, ''],
])('formats %s %j as "%s"', (column, value, text) => {
  // `toBe` also pins the invisible characters: the mark U+061C after a percent sign and the
  // isolates U+2066 and U+2069 around a phone number.
  expect(format(column, value)).toBe(text);
});

it('uses names, the row and the tooth numbering where the value alone is not enough', () => {
  expect(format('patient_appointments.assigned_chair_id', ID, { names: { [ID]: 'كرسي النافذة' } })).toBe(
    'كرسي النافذة',
  );
  // A ratio of 10 means 10 percent, whereas the profit share of 0.4 in the table above is already
  // a fraction and means 40 percent.
  expect(format('treatment_discounts.value', 10, { row: { type: 'ratio' } })).toBe('١٠٪\u061c');
  expect(format('treatment_discounts.value', 10, { row: { type: 'absolute' } })).toBe('١٠');
  expect(format('treatment_tooth_associations.tooth_id', 'Tooth11')).toBe('١١');
  expect(format('treatment_tooth_associations.tooth_id', 'Tooth11', { toothNumbering: 'uns' })).toBe('٨');
});

it('shows hours in the time zone of the device, also after a journey, and days in none', () => {
  // The pattern stops before the hour, which depends on the time zone of the machine that runs the
  // test.
  expect(format('transactions.due_at', '2026-03-01T12:00:00.000Z')).toMatch(/^١\u00a0آذار ٢٠٢٦ في/);
  // A timestamp has just been formatted in the former zone, so the assertions below fail if that
  // formatter is used again.
  vi.stubEnv('TZ', 'America/Los_Angeles');
  try {
    // A bare day is formatted in UTC. Read in Los Angeles, midnight UTC of 1 March would be 28
    // February.
    expect(format('transactions.due_at', '2026-03-01')).toBe('١ آذار ٢٠٢٦');
    // Los Angeles is eight hours behind UTC on this date, so 04:05 is 20:05 of the evening before.
    expect(format('transactions.due_at', '2026-03-01T04:05:00.000Z')).toMatch(/^٢٨\u00a0شباط ٢٠٢٦ في ٨:٠٥/);
    expect(format('organization_work_schedules.starts_at', '09:30:00')).toMatch(/^٩:٣٠/);
  } finally {
    // Runs even if an assertion fails, so that later tests don't inherit the zone.
    vi.unstubAllEnvs();
  }
});
