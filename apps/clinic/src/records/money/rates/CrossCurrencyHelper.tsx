/*
 * Puts the conversion message into a notice box whose tone follows the action derived from the
 * rate's state.
 */
import { CurrencyExchangeIcon } from '#/components/icons';
import { NoticeBox } from '#/components/NoticeBox';
import { CrossCurrencyMessageContent, type CrossCurrencyProps } from './CrossCurrencyMessageContent';
import { crossCurrencyAction } from './crossCurrencyAction';

/** `CrossCurrencyMessageContent` in a box, for use below the fields of an amount. */
export function CrossCurrencyHelper({ testID, ...message }: CrossCurrencyProps & { testID?: string }) {
  const { state, fromCurrency, toCurrency } = message;
  const action = crossCurrencyAction(state);
  // `CrossCurrencyMessageContent` makes the same check, but it has to be repeated here, or an
  // empty box would remain around a message that renders nothing.
  if (!action || !fromCurrency || !toCurrency || fromCurrency === toCurrency) return null;
  return (
    <NoticeBox tone={action} icon={CurrencyExchangeIcon} className="mb-2" testID={testID}>
      <CrossCurrencyMessageContent {...message} />
    </NoticeBox>
  );
}
