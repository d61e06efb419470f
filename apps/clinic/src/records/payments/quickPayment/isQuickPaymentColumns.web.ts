import type { ScaledSize } from 'react-native';

/** From this width on, the fields and the list of payables stand side by side. */
export const QUICK_PAYMENT_COLUMNS_FROM = 672;

export const isQuickPaymentColumns = ({ width }: Pick<ScaledSize, 'width'>) => width >= QUICK_PAYMENT_COLUMNS_FROM;
