import { usePathname } from 'expo-router';
import ReceiptText from 'lucide-react-native/icons/receipt-text';
import { ScrollView, View } from 'react-native';
import { FabPlaceholder } from '../../components/floating/FabPlaceholder';
import { Icon } from '../../components/Icon';
import { ListDetailItem } from '../../components/lists/ListDetailItem';
import { useTwoPanelLayoutSlots } from '../../components/panels/TwoPanelProvider';
import { ScreenHeader } from '../../components/ScreenHeader';
import { useRecordMoney } from './useRecordMoney';
import { WalletsSection } from './wallets/WalletsSection';

/** The clinic's wallets, and the way to all transactions. */
export function TransactionsSide() {
  const isAlone = useTwoPanelLayoutSlots().length === 1;
  const path = usePathname();
  return (
    <View className="flex-1 bg-background-0">
      {isAlone && <ScreenHeader title="المعاملات المالية" onBack={null} />}
      <ScrollView>
        <ListDetailItem
          main="كل المعاملات"
          media={<Icon as={ReceiptText} className="size-5 text-typography-600" />}
          href={isAlone ? '/transactions/all' : '/transactions'}
          isActive={!isAlone && (path === '/transactions' || path === '/transactions/all')}
          navigates={isAlone}
          testID="all-transactions-link"
        />
        <WalletsSection />
        <FabPlaceholder />
      </ScrollView>
      {isAlone && <RecordMoney />}
    </View>
  );
}

/** Beside the ledger, that one has them. */
function RecordMoney() {
  const { triggers, layers } = useRecordMoney();
  return (
    <>
      {triggers}
      {layers}
    </>
  );
}
