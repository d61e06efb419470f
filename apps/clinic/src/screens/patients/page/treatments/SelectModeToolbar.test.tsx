/*
 * Renders the selection toolbar in a test clinic and checks both outcomes of its discount button:
 * enabled and passing the press on, or disabled beside a text that says why. Each case gets a
 * clinic of its own, opened before it and closed after it. The cancel button is pressed in both
 * outcomes, since it has to work whatever the selection is.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { openTestClinic } from '#test/openTestClinic';
import { SelectModeToolbar } from './SelectModeToolbar';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
});
afterEach(() => clinic.close());

/**
 * The cast lets a row carry just these four fields. Of them the toolbar reads the amount, the
 * currency and the doctor.
 */
const costing = (amount: number | null, currency: string | null) =>
  ({ id: `${amount}`, amount, currency, assigned_organization_member_id: 'huda' }) as PatientTreatmentRow;
const [crown, filling, scan, check] = [
  costing(280, 'USD'),
  costing(60, 'USD'),
  costing(75_000, 'SYP'),
  costing(null, null),
];

it.each<[string, PatientTreatmentRow[], boolean, RegExp | undefined]>([
  ['treatments with prices in one currency', [crown, filling, check], true, undefined],
  ['no treatments', [], true, /اختيار المعالجات/],
  ['a treatment without a price', [check], true, /لا مبالغ/],
  ['prices in two currencies', [crown, scan], true, /بعملات مختلفة/],
  ['prices that the member may not change', [crown, filling], false, /ليس لديك صلاحية/],
])('offers a discount, or says why not: %s', async (_, selectedTreatments, isAllowed, reason) => {
  // Refused before the clinic shows the toolbar, so that its first render already lacks the right.
  if (!isAllowed) clinic.refused.add('non_own_treatments.edit_financials');
  const [onDiscount, setSelectMode] = [vi.fn(), vi.fn()];
  const user = await clinic.show(
    <SelectModeToolbar {...{ selectedTreatments, onDiscount, setSelectMode }} discountRef={{ current: null }} />,
  );
  const apply = screen.getByRole<HTMLButtonElement>('button', { name: 'تطبيق خصم' });
  expect(apply.disabled).toBe(reason !== undefined);
  if (reason) expect(screen.getByText(reason)).toBeTruthy();
  else await user.click(apply);
  expect(onDiscount).toHaveBeenCalledTimes(reason ? 0 : 1);
  await user.click(screen.getByRole('button', { name: 'إلغاء التحديد' }));
  // Comparing the whole list of calls also shows that applying the discount didn't leave the mode
  // by itself.
  expect(setSelectMode.mock.calls).toEqual([[false]]);
});
