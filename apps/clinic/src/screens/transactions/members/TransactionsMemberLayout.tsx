import { Slot, useLocalSearchParams } from 'expo-router';
import { AccountLayout } from '../accounts/AccountLayout';
import { TransactionsMember } from './TransactionsMember';

/** The member whom the address names; the routes of the account's tabs only say which of them is shown. */
export function TransactionsMemberLayout() {
  const { memberId = '' } = useLocalSearchParams<{ memberId: string }>();
  return (
    <>
      <AccountLayout basePath={`/transactions/members/${memberId}`}>
        <TransactionsMember memberId={memberId} />
      </AccountLayout>
      <Slot />
    </>
  );
}
