/*
 * Shows the pills of both tabs over a test clinic and checks what pressing them does to the page
 * state. `Page` stands in for the real member page: it holds the state, merges each patch into it
 * and copies the latest values to the outer `state`, where the cases read them. The clinic is
 * opened anew for each case.
 */
import { screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { EnabledCurrenciesProvider } from '#/library/locale/clinicCurrencies';
import { openTestClinic } from '#test/openTestClinic';
import { type MemberPageState, type MemberTab, memberPageParsers } from '../memberPage';
import { MemberPageProvider } from '../useMemberPage';
import { MemberTabPills } from './MemberTabPills';

vi.mock('@legendapp/list/react-native', () => import('#test/legendList'));

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Written on each render of `Page`, so it shows the outcome of a press only after the component
 * has rendered again.
 */
let state: MemberPageState;
beforeEach(async () => {
  clinic = await openTestClinic();
  const organization_id = 'clinic';
  await clinic.insert(
    'treatment_types',
    { id: 'crown', name: 'تاج', organization_id },
    { id: 'filling', name: 'حشوة', organization_id },
  );
  // Each member has a treatment in a currency of their own, so an option taken from the
  // colleague's would show.
  await clinic.insert(
    'treatments',
    { id: 'his', assigned_organization_member_id: 'سامر', currency: 'EUR' },
    { id: 'hers', assigned_organization_member_id: 'رنا', currency: 'TRY' },
  );
  const kind = 'paid_by_organization_to_organization_member';
  await clinic.insert('transactions', {
    id: 'payout',
    kind,
    payee_organization_association_id: 'سامر',
    amount: 10,
    currency: 'SYP',
  });
});
afterEach(() => clinic.close());

function Page({ tab }: { tab: MemberTab }) {
  // Starts from what an empty address gives, which means no filter is set.
  const [values, setValues] = useState(readUrlValues(memberPageParsers, {}));
  state = values;
  // Holds just the parts of the page these pills are expected to read, hence the cast below.
  const page = {
    memberId: 'سامر',
    allowedTypeIds: ['crown'],
    state: values,
    // Merges as the page does: keys absent from the patch keep their values.
    setState: (patch: object) => setValues({ ...values, ...patch }),
  };
  return (
    <EnabledCurrenciesProvider value={['USD', 'SYP']}>
      <MemberPageProvider value={page as never}>
        <MemberTabPills tab={tab} />
      </MemberPageProvider>
    </EnabledCurrenciesProvider>
  );
}

it('offers the services among the treatments of the member', async () => {
  const user = await clinic.show(<Page tab="treatments" />);
  await user.click(await screen.findByTestId('member-treatments-treatment-types'));
  await user.click(await screen.findByRole('checkbox', { name: /تاج/ }));
  // "حشوة" exists in the clinic but isn't among the allowed types. Looking for its absence makes
  // sense only now that "تاج" has been found and the list is therefore open.
  expect(screen.queryByRole('checkbox', { name: /حشوة/ })).toBeNull();
  expect(state.tTypes).toEqual(['crown']);
});

it.each<[MemberTab, RegExp]>([
  ['treatments', /يورو/],
  ['transactions', /ليرة سورية/],
])('offers on "%s" a currency that occurs only in the member’s account', async (tab, name) => {
  const user = await clinic.show(<Page tab={tab} />);
  await user.click(await screen.findByRole('button', { name: 'كل العملات' }));
  // The exact count also fails when a currency too many is offered, such as the lira of the
  // colleague's treatment.
  expect(screen.getAllByRole('menuitemcheckbox')).toHaveLength(3);
  await user.click(screen.getByRole('menuitemcheckbox', { name }));
  // The button carries the name of the chosen currency once the patch has reached the state and
  // come back as a selection.
  expect(screen.getByRole('button', { name })).toBeTruthy();
});

it('tracks no filter when unpaid amounts are included in the shares', async () => {
  const user = await clinic.show(<Page tab="treatments" />);
  await user.click(await screen.findByRole('checkbox', { name: 'تضمين ما لم يدفعه المريض بعد' }));
  expect(state.unrealized).toBe(true);
  // The toggle changes how shares are computed, not which treatments are listed, so it must not
  // count as use of a filter.
  expect(clinic.track).not.toHaveBeenCalled();
});
