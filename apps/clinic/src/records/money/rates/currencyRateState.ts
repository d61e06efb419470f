import type { CurrencyRate } from '@quorvelane/domain/currencies';

/** "idle": none is needed, or not all is known that would be; "stale": there is one, but it may be old. */
export type CurrencyRateState =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'missing' }
  | { status: 'ok'; rate: CurrencyRate }
  | { status: 'stale'; rate: CurrencyRate };

// Constants, so that equal answers are the same object.
export const IDLE_RATE: CurrencyRateState = { status: 'idle' };
export const LOADING_RATE: CurrencyRateState = { status: 'loading' };
export const MISSING_RATE: CurrencyRateState = { status: 'missing' };
