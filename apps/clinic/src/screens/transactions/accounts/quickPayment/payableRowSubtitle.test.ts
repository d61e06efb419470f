/*
 * Checks which details describe a payable item, in what order, and that empty ones leave no
 * separator behind. The start years 2021 and 2999 lie on either side of the clock.
 */
import { expect, it } from 'vitest';
import { type DescribedPayable, payableRowSubtitle } from './payableRowSubtitle';

it.each<[string, Partial<DescribedPayable>]>([
  ['هدى العلي • تاج زيركون • أضيفت 2020', { part_of: 'تاج زيركون' }],
  ['هدى العلي • بدأت 2021', { starts_at: '2021-03-01T00:00:00.000Z' }],
  ['هدى العلي • تبدأ 2999', { starts_at: '2999-03-01T00:00:00.000Z' }],
  ['أضيفت 2020', { patient_first_name: null, patient_last_name: '' }],
  ['هدى العلي', { created_at: null }],
])('describes a payable item: %s', (text, row) => {
  const described = {
    patient_first_name: 'هدى',
    patient_last_name: 'العلي',
    created_at: '2020-05-01T00:00:00.000Z',
    ...row,
  };
  // Formats only the UTC year, so the result depends on neither locale nor time zone.
  expect(payableRowSubtitle(described, (date) => `${date.getUTCFullYear()}`)).toBe(text);
});
