/*
 * Shows a member's share of a treatment and, in a tooltip, the terms from which it follows. All
 * numbers come from one call of `getMemberShareBreakdown`, so the trigger and the explanation
 * agree. The caller can replace what the trigger shows, but not the explanation.
 */
import type { SypDisambiguation } from '@quorvelane/domain/currencyNames';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { ResponsiveTooltip, ResponsiveTooltipText } from '#/components/layers/ResponsiveTooltip';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { getMemberShareBreakdown, type MemberShareInput } from './memberShare';

// Isolates percentages and amounts, so that surrounding text does not reorder them.
const RIGHT_TO_LEFT = '\u2067';
/**
 * Must close `RIGHT_TO_LEFT` at the end of the same text.
 */
const END_ISOLATE = '\u2069';
/**
 * The true minus sign, not a hyphen; the test compares this very character.
 */
const MINUS = '\u2212';

type Props = {
  input: MemberShareInput;
  /** The treatment's currency. */
  currency: string;
  shouldDisambiguateSyp?: SypDisambiguation;
  /** Renders the trigger of the tooltip; by default, it is the share. */
  trigger?: (memberShare: number) => ReactNode;
};

/** A member's share of a treatment, with a tooltip that explains the calculation. */
export function MemberShareTooltip({ input, currency, shouldDisambiguateSyp, trigger }: Props) {
  const { shareFormatter } = useLocale();
  // `expenses` is null if their amount or share is zero, which hides the second term. The share
  // never falls below 0: 10% of 600 less all of 500 shows 0.
  const { base, profitShare, expenses, memberShare } = getMemberShareBreakdown(input);
  const money = { currency, shouldDisambiguateSyp, size: 'sm' } as const;
  // Amounts within the sentence take the color of the tooltip's text instead of their own.
  const inText = { ...money, inheritColor: true, currencySymbolClassName: 'opacity-100' };
  return (
    <ResponsiveTooltip
      title="حساب حصة الطبيب"
      className="max-w-full"
      trigger={(props) => (
        <View {...props} className="max-w-full flex-row items-baseline gap-1">
          {trigger ? (
            trigger(memberShare)
          ) : (
            <>
              <Text className="text-typography-500 text-xs">من أصل</Text>
              <StyledCurrency amount={memberShare} {...money} />
            </>
          )}
        </View>
      )}
    >
      <ResponsiveTooltipText>
        {RIGHT_TO_LEFT}
        {shareFormatter.format(profitShare)} من <StyledCurrency amount={base} {...inText} />
        {expenses && (
          <>
            {` ${MINUS} ${shareFormatter.format(expenses.share)} من `}
            <StyledCurrency amount={expenses.amount} {...inText} /> (النفقات)
          </>
        )}
        {END_ISOLATE}
      </ResponsiveTooltipText>
    </ResponsiveTooltip>
  );
}
