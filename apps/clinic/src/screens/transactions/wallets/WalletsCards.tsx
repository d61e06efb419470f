/*
 * Draws a card for each wallet, with the sum of all above them where that is enabled, and keeps
 * track of the form opened from a card's menu. Amounts come from `useWalletCards`, while
 * `useWalletEntries` says which actions each wallet offers. Choosing an action stores it with its
 * card in `opened`, which mounts the lazily loaded WalletLayers beside the cards rather than
 * inside them. Closing the form hides it and reads the amounts again.
 */
import { useValue } from '@legendapp/state/react';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { Suspense, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { Icon } from '#/components/Icon';
import { lazyPart } from '#/components/lazyPart';
import { InlineAction } from '#/components/summary/InlineAction';
import { Text } from '#/components/Text';
import { isTransactionTotalsEnabled$, resolveTransactionTotalsEnabled } from '#/library/flags/featureFlags';
import { useWalletLabel } from '#/records/money/wallets/useWalletLabel';
import { AllWalletsCard } from './AllWalletsCard';
import type { WalletCard } from './buildWalletCards';
import { useWalletCards } from './useWalletCards';
import { useWalletEntries } from './useWalletEntries';
import { WalletAmountCard } from './WalletAmountCard';
import { WalletCardMenu } from './WalletCardMenu';
import type { WalletAction } from './WalletLayers';

/**
 * The forms are loaded only when a menu entry is first chosen, hence the Suspense around them
 * below.
 */
const WalletLayers = lazyPart(() => import('./WalletLayers'));

/**
 * Exported so that the section's title can mention the total card under the same flag. `useValue`
 * subscribes to the flag, so a change redraws both.
 */
export const useShouldShowAllWalletsCard = () => resolveTransactionTotalsEnabled(useValue(isTransactionTotalsEnabled$));

export const WalletsCardsSkeleton = () => (
  <View className="h-[104px] items-center justify-center rounded-lg bg-background-100">
    <ActivityIndicator aria-label="جارٍ التحميل" size="small" colorClassName="accent-primary-600" />
  </View>
);

/**
 * Tells under an amount that some transactions are not counted in it.
 */
const Warning = ({ text }: { text: string }) => (
  <View className="flex-row gap-1">
    <Icon as={TriangleAlert} className="mt-0.5 size-3.5 text-warning-700" />
    <Text className="shrink text-warning-700 text-xs">{text}</Text>
  </View>
);

type Props = {
  /** The amounts are those at the end of this day; without it, those of now. */
  asOf: string | undefined;
  /**
   * Must be known by now: the section shows the skeleton in place of these cards while the setting
   * is still undefined.
   */
  includeCredits: boolean;
};

/** What lies in each wallet, and what can be done with it. */
export function WalletsCards({ asOf, includeCredits }: Props) {
  const { cards, customWallets, error, refresh } = useWalletCards({ asOf, includeCredits });
  const entriesOf = useWalletEntries(customWallets);
  const { defaultWalletName } = useWalletLabel();
  const showsAll = useShouldShowAllWalletsCard();
  // Undefined until the first form is opened. Afterwards it stays set with `isOpen` false, so the
  // last form remains mounted until another action replaces it.
  const [opened, setOpened] = useState<{ action: WalletAction; card: WalletCard; isOpen: boolean }>();

  // A custom wallet has an id and is looked up by it; a default wallet has none and goes by its
  // currency. An id that is not in the list gives null, like a default wallet without a name.
  const nameOf = ({ walletId, currency }: WalletCard) =>
    (walletId ? customWallets.find(({ id }) => id === walletId)?.name : defaultWalletName(currency)) ?? null;

  // Returns undefined for an action that is not offered, which is how WalletCardMenu knows to
  // leave the entry out.
  const opener = (isOffered: boolean, action: WalletAction, card: WalletCard) =>
    isOffered ? () => setOpened({ action, card, isOpen: true }) : undefined;
  const cardOf = (card: WalletCard) => {
    // Custom wallets are told apart by id and default ones by currency, as in `wallet-card-box`
    // and `wallet-card-USD`. The menu's test ID is built from the same key.
    const testKey = card.walletId ?? card.currency;
    const { balance, rename, transfer } = entriesOf(card);
    return (
      <WalletAmountCard
        key={card.key}
        title={card.title}
        menu={
          <WalletCardMenu
            testKey={testKey}
            includeCredits={includeCredits}
            // A wallet is corrected by the money that lies in it now, which says nothing about another day.
            onBalance={opener(balance && !asOf, 'balance', card)}
            onRename={opener(rename, 'rename', card)}
            onTransfer={opener(transfer, 'transfer', card)}
          />
        }
        amount={card.total}
        currency={card.currency}
        testID={`wallet-card-${testKey}`}
      >
        {card.unknownKindCount > 0 && <Warning text="بعض المعاملات تحتاج تحديث التطبيق لتُحسب" />}
        {card.missingAmountCount > 0 && <Warning text="بعض الدفعات بهذه العملة غير محتسبة لعدم توفّر مبلغها" />}
      </WalletAmountCard>
    );
  };
  const drawCards = () => {
    // An error matters only while there are no cards; once there are some, they stay on screen
    // even if a later reading fails.
    if (!cards) {
      if (!error) return <WalletsCardsSkeleton />;
      return <InlineAction onPress={refresh}>تعذّر حساب المحافظ، يرجى إعادة المحاولة</InlineAction>;
    }
    // The sum of all needs at least two cards, since with one it would only repeat that wallet's
    // amount.
    return (
      <>
        {cards.length === 0 && (
          <Text className="text-sm text-typography-500">
            {asOf ? 'لم يُسجَّل شيء حتى هذا التاريخ' : 'تظهر المحافظ هنا مع أول معاملة ماليّة'}
          </Text>
        )}
        <View className="gap-2">
          {showsAll && cards.length > 1 && <AllWalletsCard cards={cards} />}
          {cards.map(cardOf)}
        </View>
      </>
    );
  };
  return (
    <>
      {drawCards()}
      {/* Stays open while the amounts are read anew, as when a colleague changes what the wallets count. */}
      {opened && (
        <Suspense>
          <WalletLayers
            {...opened}
            name={nameOf(opened.card)}
            onClose={() => {
              // Keeps action and card and changes only `isOpen`; clearing the state would unmount
              // the form at once instead of letting it close.
              setOpened({ ...opened, isOpen: false });
              // The member's own change shows at once; the totals follow others' changes more slowly.
              void refresh();
            }}
          />
        </Suspense>
      )}
    </>
  );
}
