import type { ScaledSize } from 'react-native';

/** Whether the form has two columns. On phones and tablets it never has. */
export const isQuickPaymentColumns = (_window: Pick<ScaledSize, 'width'>) => false;
