/*
 * Shows the conversion below an amount without a box. An up-to-date rate for a treatment payment
 * becomes a short equation that opens the full message in a tooltip. Old or missing rates and
 * transfers show the full message at once, next to an icon, because the user may have to act on
 * it.
 */
import { View } from 'react-native';
import { Icon } from '#/components/Icon';
import { CurrencyExchangeIcon } from '#/components/icons';
import { ResponsiveTooltip } from '#/components/layers/ResponsiveTooltip';
import { Text } from '#/components/Text';
import { CrossCurrencyMessageContent, type CrossCurrencyProps } from './CrossCurrencyMessageContent';
import { crossCurrencyAction, crossCurrencyTooltipIcon } from './crossCurrencyAction';
import { RateEquation } from './RateEquation';

/**
 * The colour of the short line, which is reached with an 'ok' rate alone.
 */
const INK = 'text-info-700';

/**
 * `CrossCurrencyMessageContent` in one line. For a current rate, it shows only the equation, with the text in a
 * tooltip, except for transfers, whose text asks the user to correct the amount.
 */
export function CrossCurrencyRateLine({ testID, ...message }: CrossCurrencyProps & { testID?: string }) {
  const { state, fromCurrency, toCurrency } = message;
  const action = crossCurrencyAction(state);
  // Same check as in the message, so that no icon is left standing beside empty text.
  if (!action || !fromCurrency || !toCurrency || fromCurrency === toCurrency) return null;
  const { icon, color } = crossCurrencyTooltipIcon[action];
  // An omitted variant counts as a treatment payment here, as it does in the message. Past this
  // branch the status is 'ok', which is why `state.rate` can be read below.
  if (state.status !== 'ok' || message.variant === 'walletTransfer') {
    return (
      <View testID={testID} className="flex-row gap-1.5">
        <Icon as={state.status === 'ok' ? CurrencyExchangeIcon : icon} className={`mt-0.5 size-3.5 ${color}`} />
        <View className="flex-1">
          <CrossCurrencyMessageContent {...message} />
        </View>
      </View>
    );
  }
  // The extra icon in the trigger appears just in 'tooltip' mode, and the trigger's props are
  // spread last so that they win over the view's own.
  return (
    <ResponsiveTooltip
      title="سعر التحويل"
      iconComponent={icon}
      iconClassName={color}
      className="self-start"
      bubbleClassName="max-w-xs rounded-lg border border-outline-100 bg-surface p-3"
      trigger={(props, { mode }) => (
        <View testID={testID} className="flex-row items-center gap-1.5" {...props}>
          <Icon as={CurrencyExchangeIcon} className={`size-3.5 ${INK}`} />
          <Text className={`shrink text-xs ${INK}`}>
            {'سعر التحويل: '}
            <RateEquation rate={state.rate} {...{ fromCurrency, toCurrency }} textComponent={Text} className={INK} />
          </Text>
          {mode === 'tooltip' && <Icon as={icon} className={`size-3.5 ${color}`} />}
        </View>
      )}
    >
      <CrossCurrencyMessageContent {...message} />
    </ResponsiveTooltip>
  );
}
