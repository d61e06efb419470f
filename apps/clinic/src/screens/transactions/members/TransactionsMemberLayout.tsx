import { Slot, useLocalSearchParams } from 'expo-router';
import { useOwnRoutes } from '#/components/panels/useOwnRoutes';
import { AccountLayout } from '../accounts/AccountLayout';
import { TransactionsMember } from './TransactionsMember';

/** The member whom the address names; the routes of the account's tabs only say which of them is shown. */
export function TransactionsMemberLayout() {
  const { memberId = '' } = useLocalSearchParams<{ memberId: string }>();
  const hasOwnRoutes = useOwnRoutes('memberId', memberId);
  return (
    <>
      <AccountLayout basePath={`/transactions/members/${memberId}`}>
        <TransactionsMember memberId={memberId} />
      </AccountLayout>
      {hasOwnRoutes && <Slot />}
    </>
  );
}
