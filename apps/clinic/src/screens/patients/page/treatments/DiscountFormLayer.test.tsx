/*
 * Tests that saving the discount form lowers the stored price and announces it, and that saving
 * without a discount changes and announces nothing. Both cases expect `onApplied`.
 */
import { screen, waitFor } from '@testing-library/react';
import { Suspense } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { toasts$ } from '#/components/toast';
import type { PatientTreatmentRow } from '#/records/treatments/list/patientTreatmentRow';
import { openTestClinic } from '#test/openTestClinic';
import { DiscountFormLayer } from './DiscountFormLayer';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The toasts are kept outside the clinic, so those of an earlier test must be removed.
  toasts$.set([]);
});
afterEach(() => clinic.close());

/**
 * Shared by the stored treatment and the row given to the form, so that both start from the same
 * id and price.
 */
const PRICE = { id: 'crown', amount: 100, currency: 'USD' };
const crown = { ...PRICE, treatment_type_name: 'تاج', remaining_amount: null } as PatientTreatmentRow;
const treatments = [crown];

// A discount of 10 on a price of 100 must store 90; the empty one must leave 100.
it.each([
  ['a discount that was entered', '10', 90, ['طُبّق الخصم']],
  ['no discount where none was entered', '', 100, []],
])('says of %s that it was applied', async (_, discount, amount, texts) => {
  await clinic.insert('treatments', { ...PRICE, patient_profile_id: 'samer' });
  const onApplied = vi.fn();
  const user = await clinic.show(
    <Suspense>
      <DiscountFormLayer
        patientId="samer"
        treatments={treatments}
        isOpen
        onClose={vi.fn()}
        onApplied={onApplied}
        finalFocusRef={{ current: null }}
      />
    </Suspense>,
  );
  // Nothing is typed in the second case, so the field keeps its initial value.
  if (discount) await user.type(await screen.findByTestId('discount-value'), discount);
  await user.click(await screen.findByTestId('form-save'));
  await waitFor(() => expect(onApplied).toHaveBeenCalled());
  expect(toasts$.get().map(({ text }) => text)).toEqual(texts);
  expect(await clinic.db.selectFrom('treatments').select('amount').execute()).toEqual([{ amount }]);
});
