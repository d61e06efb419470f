/*
 * Checks who may open the account of a lab or of a member, and who may also pay into it. Each case
 * refuses some rights, opens one account in a test clinic, and expects one of four outcomes:
 * payable, readable, refused or not found.
 */
import { screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { EmbeddedAddress } from '#/library/lists/urlState/address';
import { type UserContextValue, UserProvider } from '#/library/user/userContext';
import { openTestClinic } from '#test/openTestClinic';
import { TransactionsLab } from './labs/TransactionsLab';
import { TransactionsMember } from './members/TransactionsMember';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
beforeEach(async () => {
  clinic = await openTestClinic();
  // The two labs share a name and differ in their clinic, so a lookup that ignored the clinic
  // would find the wrong one and show it.
  await clinic.insert(
    'labs',
    { id: 'lab', organization_id: 'clinic', name: 'مخبر النور' },
    { id: 'lab elsewhere', organization_id: 'other', name: 'مخبر النور' },
  );
  const names = { first_name: 'سامر', last_name: 'عيد' };
  await clinic.insert('user_profiles', { id: 'p1', user_id: 'me', ...names }, { id: 'p2', user_id: 'rana', ...names });
  // The ids of these rows are the member ids that the cases open. The viewer belongs to both
  // clinics, so 'my place elsewhere' is a membership of their own and must still not be found from
  // this clinic.
  await clinic.insert(
    'user_organization_associations',
    { id: 'my place', organization_id: 'clinic', user_id: 'me' },
    { id: 'my place elsewhere', organization_id: 'other', user_id: 'me' },
    { id: 'colleague', organization_id: 'clinic', user_id: 'rana' },
  );
});
afterEach(() => clinic.close());

const READ_OTHERS = 'non_own_transactions.read';
const READ_OWN = 'own_transactions.read';
const PAY_OTHERS = 'non_own_transactions.add';

// Each case names the account's id, the rights taken away and the outcome. Rights that aren't
// listed are held, so an empty list stands for somebody who may do everything. The doctor's own
// account stays readable without the rights to others' money, and is refused once the right to
// their own is gone too.
it.each<[string, string, string[], 'payable' | 'readable' | 'refused' | 'not found']>([
  ['a lab', 'lab', [], 'payable'],
  ['a lab of another clinic', 'lab elsewhere', [], 'not found'],
  ['an unknown lab', 'lab gone', [], 'not found'],
  ['a lab, for those who read only their own money', 'lab', [READ_OTHERS], 'refused'],
  ['a colleague', 'colleague', [], 'payable'],
  ['a member of another clinic', 'my place elsewhere', [], 'not found'],
  ['a doctor’s own account', 'my place', [READ_OTHERS, PAY_OTHERS, 'team_members.read'], 'readable'],
  ['a colleague, for a doctor', 'colleague', [READ_OTHERS, PAY_OTHERS, 'team_members.read'], 'refused'],
  [
    'a member’s own account, without the right to it',
    'my place',
    [READ_OTHERS, READ_OWN, 'team_members.read'],
    'refused',
  ],
])('opens an account by the member’s rights: %s', async (_case, id, refused, expected) => {
  // Refused before the page is shown, so that its first check of rights already gets the final
  // answer.
  for (const ability of refused) clinic.refused.add(ability);
  await clinic.show(
    <UserProvider value={{ userId: 'me' } as UserContextValue}>
      <EmbeddedAddress>
        {id.startsWith('lab') ? <TransactionsLab labId={id} /> : <TransactionsMember memberId={id} />}
        <hr />
      </EmbeddedAddress>
    </UserProvider>,
  );
  // The rule beside the account shows that the page has rendered; what the account still has to
  // load is awaited below.
  await screen.findByRole('separator');
  const isShown = expected === 'payable' || expected === 'readable';
  // Tries all four checks again until they hold together. Every outcome needs something on the
  // page, be it the header or one of the two messages, so a page that is still empty passes for
  // none of them. Payable and readable both show the header and differ in the pay button alone.
  await vi.waitFor(() => {
    expect(Boolean(screen.queryByTestId('screen-header'))).toBe(isShown);
    expect(Boolean(screen.queryByText('الدخول غير مُصرّح لك'))).toBe(expected === 'refused');
    expect(Boolean(screen.queryByText(/لم نعثر على هذا/))).toBe(expected === 'not found');
    expect(Boolean(screen.queryByTestId('pay-account'))).toBe(expected === 'payable');
  });
});
