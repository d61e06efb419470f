import { Slot, useLocalSearchParams } from 'expo-router';
import { useOwnRoutes } from '#/components/panels/useOwnRoutes';
import { AccountLayout } from '../accounts/AccountLayout';
import { TransactionsLab } from './TransactionsLab';

/** The lab that the address names; the routes of its tabs only say which of them is shown. */
export function TransactionsLabLayout() {
  const { labId = '' } = useLocalSearchParams<{ labId: string }>();
  const hasOwnRoutes = useOwnRoutes('labId', labId);
  return (
    <>
      <AccountLayout basePath={`/transactions/labs/${labId}`}>
        <TransactionsLab labId={labId} />
      </AccountLayout>
      {hasOwnRoutes && <Slot />}
    </>
  );
}
