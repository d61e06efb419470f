import { roundToCents } from '@quorvelane/domain/currencies';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { RowNameContext } from '#/components/rowName';
import { Text } from '#/components/Text';

type Props = {
  /** Never cut off, since it ends with the currency. */
  title: string;
  /** Beside the title. */
  accessory?: ReactNode;
  /** Stands at the card's end. Its place is kept without a menu, so that the amounts of all cards align. */
  menu?: ReactNode;
  /** Undefined while it is being calculated: the card keeps its height, and those below it their places. */
  amount: number | undefined;
  currency: string;
  /** Notes on what the amount leaves out. */
  children?: ReactNode;
  testID: string;
};

export const WalletAmountCard = ({ title, accessory, menu, amount, currency, children, testID }: Props) => (
  <View testID={testID} className="flex-row items-center gap-1 rounded-lg border border-outline-200 py-1.5 ps-3 pe-1">
    <View className="min-w-0 flex-1 gap-1">
      <View className="flex-row flex-wrap items-center gap-x-3">
        <View className="max-w-full flex-row items-center gap-2">
          <Text className="shrink text-sm text-typography-600">{title}</Text>
          {accessory}
        </View>
        <View className="ms-auto">
          {amount === undefined ? (
            <Text className="text-lg text-typography-500">…</Text>
          ) : (
            <StyledCurrency
              bold
              size="lg"
              amount={amount}
              currency={currency}
              variant={roundToCents(amount) < 0 ? 'negative' : 'neutral'}
            />
          )}
        </View>
      </View>
      {children}
    </View>
    <View className="w-8">
      <RowNameContext value={title}>{menu}</RowNameContext>
    </View>
  </View>
);
