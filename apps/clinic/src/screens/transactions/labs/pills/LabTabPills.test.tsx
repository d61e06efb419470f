/*
 * Shows the pills of a lab page in a test clinic, opens one of them and checks what it offers or
 * what a choice does to the filters. A small Page component stands in for the real page: it keeps
 * the filters in React state and hands them out through the module variable "state".
 */
import { screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { addMember } from '#test/addMember';
import { openTestClinic } from '#test/openTestClinic';
import { type LabPageState, type LabTab, labPageParsers } from '../labPage';
import { LabPageProvider } from '../useLabPage';
import { LabTabPills } from './LabTabPills';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Written by each render of Page, so a test reads here the filters as they are after its last
 * click.
 */
let state: LabPageState;
beforeEach(async () => {
  clinic = await openTestClinic();
  await addMember(clinic.db, { id: 'رنا' });
  await addMember(clinic.db, { id: 'سامر' });
  await clinic.insert(
    'treatments',
    { id: 'hers', assigned_organization_member_id: 'رنا' },
    { id: 'his', assigned_organization_member_id: 'سامر' },
  );
  // "other" was made by another lab, so neither its name nor its currency, TRY, may be offered.
  await clinic.insert(
    'lab_work_items',
    { id: 'crown', lab_id: 'lab', name: 'تاج', treatment_id: 'hers', currency: 'EUR' },
    { id: 'bridge', lab_id: 'lab', name: 'جسر', treatment_id: 'his', currency: 'USD' },
    { id: 'other', lab_id: 'other', name: 'تقويم', treatment_id: 'his', currency: 'TRY' },
  );
  const kind = 'paid_by_organization_as_expense';
  // "paid" has an amount in SAR, inserted below, and so is shown in SAR. "unknown" would prefer
  // GBP but has no amount in it, so it stays in EUR and GBP must not be offered.
  await clinic.insert(
    'transactions',
    { id: 'paid', kind, lab_work_item_id: 'crown', amount: 10, currency: 'EUR', preferred_display_currency: 'SAR' },
    { id: 'unknown', kind, lab_work_item_id: 'crown', amount: 10, currency: 'EUR', preferred_display_currency: 'GBP' },
  );
  await clinic.insert('transaction_other_currency_amounts', {
    id: 'entered',
    transaction_id: 'paid',
    currency: 'SAR',
    amount: 40,
  });
});
afterEach(() => clinic.close());

function Page({ tab }: { tab: LabTab }) {
  const [values, setValues] = useState(readUrlValues(labPageParsers, {}));
  state = values;
  // Merges a patch into the filters, so keys that the patch leaves out keep their values.
  const page = { labId: 'lab', state: values, setState: (patch: object) => setValues({ ...values, ...patch }) };
  return (
    <EnabledCurrenciesProvider value={['USD', 'SYP']}>
      <LabPageProvider value={page as never}>
        <LabTabPills tab={tab} />
      </LabPageProvider>
    </EnabledCurrenciesProvider>
  );
}
/**
 * Opens the pill and returns its items as they were at that moment, with a function that presses
 * one of them.
 */
const open = async (tab: LabTab, pill: string) => {
  const user = await clinic.show(<Page tab={tab} />);
  await user.click(await screen.findByRole('button', { name: pill }));
  const items = screen.getAllByRole('menuitemcheckbox').map(({ textContent }) => textContent);
  return { items, choose: (name: string) => user.click(screen.getByRole('menuitemcheckbox', { name })) };
};

it('offers what the lab made, and tracks which filter was used, but not its value', async () => {
  const { items, choose } = await open('work-items', 'الخدمات المخبرية');
  expect(items).toEqual(['الكل', 'تاج', 'جسر']);
  await choose('جسر');
  expect(state.wServices).toEqual(['جسر']);
  // Compares all tracked calls, so an event too many or one that contained the chosen name would
  // fail.
  expect(clinic.track.mock.calls).toEqual([
    ['list:filtered', { list: 'lab_work_items', filter: 'services', activeCount: 1 }],
  ]);
});

it('offers the doctors for whom the lab worked', async () => {
  const { choose } = await open('work-items', 'الطبيب');
  await choose('سامر');
  expect(state.wDoctors).toEqual(['سامر']);
});

// USD is offered for payments although none is shown in it, because the clinic uses it. EUR comes
// from the crown or from "unknown", and SAR from "paid", which is why only the second tab has it.
it.each<[LabTab, string[]]>([
  ['work-items', ['كل العملات', 'دولار أمريكي', 'يورو']],
  ['transactions', ['كل العملات', 'دولار أمريكي', 'يورو', 'ريال سعودي']],
])('offers on "%s" the currencies that it shows, after those of the clinic', async (tab, expected) => {
  const { items } = await open(tab, 'كل العملات');
  expect(items).toEqual(expected);
});
