/*
 * Lays out the money tab as two panels: the wallets and accounts at the side, and the routed page
 * in a stack as the main one. RecordMoneyProvider wraps both panels, so they share its forms and
 * buttons. Each panel has a FabProvider and FabSlot of its own, which keeps the floating buttons
 * of one out of the other.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { Stack } from 'expo-router';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { TwoPanelLayout } from '#/components/panels/TwoPanelLayout';
import { type TwoPanelConfig, TwoPanelProvider } from '#/components/panels/TwoPanelProvider';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { TransactionsSide } from './TransactionsSide';
import { RecordMoneyProvider } from './useRecordMoney';

/** Any one of them lets somebody see a part of the clinic's money. */
const READ_SOME_MONEY: readonly Ability[] = [
  { on: 'transactions', action: 'read_any' },
  { on: 'org_expenses', action: 'read' },
];

/**
 * Declared outside the component, so the provider gets the same object at each render.
 */
const PANELS: TwoPanelConfig = { sideOnly: { index: '/transactions' } };

/** The clinic's money: its wallets and accounts at the side, and beside them the page that was chosen. */
export function Transactions() {
  // Serves as the key of the side panel: when the clinic changes, React mounts TransactionsSide
  // afresh, and no state held within it carries over from the clinic before.
  const { organizationId } = useNullableOrganization();
  return (
    <ProtectedScreen ability={READ_SOME_MONEY}>
      <TwoPanelProvider config={PANELS}>
        <RecordMoneyProvider>
          <TwoPanelLayout
            side={
              <FabProvider>
                <TransactionsSide key={organizationId} />
                <FabSlot />
              </FabProvider>
            }
            main={
              <FabProvider>
                <Stack screenOptions={{ headerShown: false, animation: 'none' }} />
                <FabSlot />
              </FabProvider>
            }
            mainClassName="bg-background-0"
          />
        </RecordMoneyProvider>
      </TwoPanelProvider>
    </ProtectedScreen>
  );
}
