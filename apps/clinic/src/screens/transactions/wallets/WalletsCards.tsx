import { useValue } from '@legendapp/state/react';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { ActivityIndicator, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { Text } from '../../../components/Text';
import { isTransactionTotalsEnabled$, resolveTransactionTotalsEnabled } from '../../../library/flags/featureFlags';
import type { PlainDate } from '../../../utils/plainDates';
import { AllWalletsCard } from './AllWalletsCard';
import type { WalletCard } from './buildWalletCards';
import { useWalletCards } from './useWalletCards';
import { WalletAmountCard } from './WalletAmountCard';
import { WalletCardMenu } from './WalletCardMenu';

export const useShouldShowAllWalletsCard = () => resolveTransactionTotalsEnabled(useValue(isTransactionTotalsEnabled$));

const WalletsCardsSkeleton = () => (
  <View className="h-[104px] items-center justify-center rounded-lg bg-background-100">
    <ActivityIndicator aria-label="جارٍ التحميل" size="small" colorClassName="accent-primary-600" />
  </View>
);

const Warning = ({ text }: { text: string }) => (
  <View className="flex-row gap-1">
    <Icon as={TriangleAlert} className="mt-0.5 size-3.5 text-warning-700" />
    <Text className="shrink text-warning-700 text-xs">{text}</Text>
  </View>
);

type Props = { asOf: PlainDate | null; includeCredits: boolean };

/** What lies in each wallet. */
export function WalletsCards({ asOf, includeCredits }: Props) {
  const { cards } = useWalletCards({ asOf, includeCredits });
  const showsAll = useShouldShowAllWalletsCard();
  if (!cards) return <WalletsCardsSkeleton />;

  const cardOf = (card: WalletCard) => {
    const testKey = card.walletId ?? card.currency;
    return (
      <WalletAmountCard
        key={card.key}
        title={card.title}
        accessory={<WalletCardMenu testKey={testKey} includeCredits={includeCredits} />}
        amount={card.total}
        currency={card.currency}
        testID={`wallet-card-${testKey}`}
      >
        {card.unknownKindCount > 0 && <Warning text="بعض المعاملات تحتاج تحديث التطبيق لتُحسب" />}
        {card.missingAmountCount > 0 && <Warning text="بعض الدفعات بهذه العملة غير محتسبة لعدم توفّر مبلغها" />}
      </WalletAmountCard>
    );
  };
  return (
    <View className="flex-row flex-wrap gap-2">
      {showsAll && cards.length > 1 && <AllWalletsCard cards={cards} />}
      {cards.map(cardOf)}
    </View>
  );
}
