/*
 * Draws a warning box whose sentence is put together from text and formatted amounts. The caller
 * supplies the wording, the amounts and the action, and nothing is kept in state here. The
 * locale's list formatter decides what stands between the amounts, while the amounts themselves
 * are drawn as components inside the same text. Beside the sentence, a tooltip lists the possible
 * causes and ends with the advice, and a button hands over to the caller's `onAction`.
 */
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import {
  ResponsiveTooltip,
  ResponsiveTooltipContent,
  ResponsiveTooltipText,
  ResponsiveTooltipTriggerText,
} from '#/components/layers/ResponsiveTooltip';
import { StyledCurrency } from '#/components/money/StyledCurrency';
import { NoticeBox } from '#/components/NoticeBox';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';

type Props = {
  /** "lab" or "member". */
  testIDPrefix: string;
  /** The sentence consists of `before`, an amount for each currency, and `after`. */
  before: string;
  /**
   * A currency may occur only once, since it serves as the React key of its amount.
   */
  amounts: readonly { currency: string; amount: number }[];
  /**
   * `NOT_IN_BALANCE` starts with a closing parenthesis, so a `before` that is used with it has to
   * open one.
   */
  after: string;
  /**
   * The causes are their own React keys, so no two of them may be the same.
   */
  why: { title: string; causes: readonly string[]; advice: string };
  actionLabel: string;
  onAction: () => void;
};

/** The end of the sentence where the filters exclude the overpaid rows from the balance above. */
export const NOT_IN_BALANCE = ')، ولا تشمل البطاقات أعلاه هذه الزيادة. ';

/** Warns above an account's rows that some are overpaid, explains why that may be, and offers to show them. */
export function OverpaidAlert({ testIDPrefix, before, amounts, after, why, actionLabel, onAction }: Props) {
  const { listFormatterOf } = useLocale();
  // A list formatter takes only strings, but the amounts are components. So it gets their indexes
  // instead: two amounts go in as "0" and "1", and come back as element "0", a literal with the
  // conjunction, and element "1". Without amounts there are no parts, and `before` and `after`
  // meet.
  const listParts = listFormatterOf('conjunction').formatToParts(amounts.map((_, index) => String(index)));
  return (
    <NoticeBox
      role="status"
      tone="warning"
      icon={TriangleAlert}
      className="items-start rounded-none px-edge"
      testID={`${testIDPrefix}-overpaid-alert`}
    >
      <View className="flex-row flex-wrap items-center gap-x-4 gap-y-2">
        <View className="min-w-60 shrink grow basis-0 flex-row flex-wrap items-center gap-x-1">
          <Text className="text-sm text-warning-800">
            {before}
            {listParts.map(({ type, value }) => {
              // Element "1" leads back to `amounts[1]`. Literals find no amount and are drawn as
              // the text they are.
              const part = type === 'element' ? amounts[Number(value)] : undefined;
              return part ? <StyledCurrency key={part.currency} {...part} size="sm" variant="warning" /> : value;
            })}
            {after}
          </Text>
          <ResponsiveTooltip
            title={why.title}
            trigger={(props) => (
              <View {...props} testID={`${testIDPrefix}-overpaid-alert-why`}>
                <ResponsiveTooltipTriggerText className="font-medium text-sm text-warning-800">
                  لماذا؟
                </ResponsiveTooltipTriggerText>
              </View>
            )}
          >
            <ResponsiveTooltipContent className="max-w-[360px] gap-1" testID={`${testIDPrefix}-overpaid-causes`}>
              <ResponsiveTooltipText>من الأسباب المحتملة:</ResponsiveTooltipText>
              {why.causes.map((cause) => (
                <ResponsiveTooltipText key={cause}>{`• ${cause}`}</ResponsiveTooltipText>
              ))}
              <ResponsiveTooltipText>{why.advice}</ResponsiveTooltipText>
            </ResponsiveTooltipContent>
          </ResponsiveTooltip>
        </View>
        <Button
          size="sm"
          variant="outline"
          action="warning"
          className="shrink-0"
          onPress={onAction}
          testID={`${testIDPrefix}-overpaid-alert-show`}
        >
          <ButtonText>{actionLabel}</ButtonText>
        </Button>
      </View>
    </NoticeBox>
  );
}
