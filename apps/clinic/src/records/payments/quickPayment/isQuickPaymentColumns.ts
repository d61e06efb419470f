import type { ScaledSize } from 'react-native';

/** On phones and tablets the parts of a payment stand one below the other. */
export const isQuickPaymentColumns = (_window: Pick<ScaledSize, 'width'>) => false;
