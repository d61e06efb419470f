import { roundToCents } from '@quorvelane/domain/currencies';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';

type Props = {
  title: string;
  /** At the end of the title's line. */
  accessory?: ReactNode;
  /** Undefined while it is being worked out: the cards below it keep their places. */
  amount: number | undefined;
  currency: string;
  /** What the amount leaves out. */
  children?: ReactNode;
  testID: string;
};

export const WalletAmountCard = ({ title, accessory, amount, currency, children, testID }: Props) => (
  // As wide as its amount at least: a long one takes a row of its own, or is written smaller where nothing else helps.
  <View
    testID={testID}
    className="min-w-[170px] flex-1 gap-1 rounded-lg border border-outline-200 px-3 py-2 web:min-w-min"
  >
    <View className="h-7 min-w-36 flex-row items-center gap-2">
      <Text numberOfLines={1} className="w-0 grow text-sm text-typography-600">
        {title}
      </Text>
      {accessory}
    </View>
    {amount === undefined ? (
      <Text className="text-typography-500 text-xl">…</Text>
    ) : (
      <StyledCurrency
        bold
        size="xl"
        numberOfLines={1}
        adjustsFontSizeToFit
        amount={amount}
        currency={currency}
        variant={roundToCents(amount) < 0 ? 'negative' : 'neutral'}
      />
    )}
    {children}
  </View>
);
