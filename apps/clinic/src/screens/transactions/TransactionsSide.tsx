/*
 * Renders the side panel of the money tab, which is the whole tab where there is room for one
 * panel only. The number of panels decides where the first link leads and whether the recording
 * buttons are here; the viewer's rights decide which accounts are listed. Beside an open ledger,
 * the wallets and accounts hold back until the ledger has been read, so that they don't compete
 * with it.
 */
import { useValue } from '@legendapp/state/react';
import { usePathname } from 'expo-router';
import Lock from 'lucide-react-native/icons/lock';
import ReceiptText from 'lucide-react-native/icons/receipt-text';
import { ScrollView, View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { Icon } from '#/components/Icon';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { NoticeBox } from '#/components/NoticeBox';
import { useTwoPanelLayoutSlots } from '#/components/panels/TwoPanelProvider';
import { ScreenHeader } from '#/components/ScreenHeader';
import { useIsPainted } from '#/components/useIsPainted';
import { useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { isLedgerRead$ } from './isLedgerRead';
import { LabsSection } from './side/LabsSection';
import { MembersSection } from './side/MembersSection';
import { useRecordMoney } from './useRecordMoney';
import { useShouldShowWallets } from './wallets/useShouldShowWallets';
import { WalletsSection } from './wallets/WalletsSection';

/**
 * The clinic's wallets, with links to all transactions and to the accounts of labs and members. On a phone it also has
 * the buttons that record money; wide screens have them in the ledger.
 */
export function TransactionsSide() {
  // One slot means that this panel fills the screen. The link then leads to '/transactions/all',
  // since '/transactions' is this very panel there; with two panels, '/transactions' already shows
  // the ledger in the main one.
  const isAlone = useTwoPanelLayoutSlots().length === 1;
  const isTouch = useIsTouch();
  const path = usePathname();
  const isLedgerRead = useValue(isLedgerRead$);
  // Without this right the labs are left out, and the section of members is told not to show the
  // whole team.
  const readsOthers = useCan({ on: 'non_own_transactions', action: 'read' }).ok;
  // Both addresses show the ledger when there are two panels. Alone, the panel has no ledger
  // beside it, so its link is never marked as active.
  const isLedgerShown = !isAlone && (path === '/transactions' || path === '/transactions/all');
  // Waits for the ledger only if it is on the screen. With two panels at '/transactions' and
  // nothing read yet, the condition is false and the sections stay out; at the address of a single
  // account it is true from the start. Without the first half, they would wait there for a ledger
  // that nobody opened.
  const isPainted = useIsPainted(!isLedgerShown || isLedgerRead);
  // Only the buttons come from here; the forms belong to RecordMoneyProvider, which must be an
  // ancestor. That is why an open form outlives its button when the window widens. Alone, the
  // buttons go into the header, or below the scrolling part on touch screens; with two panels,
  // they are not rendered.
  const { triggers } = useRecordMoney();
  return (
    <View className="flex-1">
      {isAlone && (
        <ScreenHeader
          title="المعاملات المالية"
          onBack={null}
          headerRight={() => !isTouch && <View className="flex-row gap-2">{triggers}</View>}
        />
      )}
      <ScrollView>
        <ListDetailItem
          main="كل المعاملات"
          media={<Icon as={ReceiptText} className="size-5 text-typography-600" />}
          href={isAlone ? '/transactions/all' : '/transactions'}
          isActive={isLedgerShown}
          navigates={isAlone}
          testID="all-transactions-link"
        />
        {/* These sections wait until the ledger beside them is painted. */}
        {isPainted && (
          <ThemedSuspenseAndErrorBoundary variant="compact">
            <WalletsSection />
            {readsOthers && <LabsSection />}
            <MembersSection isWholeTeam={readsOthers} />
          </ThemedSuspenseAndErrorBoundary>
        )}
        <PartOnlyNotice />
        <FabPlaceholder />
      </ScrollView>
      {isAlone && isTouch && triggers}
    </View>
  );
}

/** Says that transactions are missing which the member may not see. */
const PartOnlyNotice = () =>
  !useShouldShowWallets() && (
    <View className="px-4 pt-3">
      <NoticeBox tone="info" icon={Lock} testID="part-only-notice">
        تظهر هنا المعاملات التي تسمح بها صلاحياتك. أمّا المحافظ وبقيّة المعاملات، فلمالك العيادة ولمن منحه الاطّلاع عليها.
      </NoticeBox>
    </View>
  );
