import type { CurrencyRate } from '@quorvelane/domain/currencies';

/** "idle": none is needed, or not all is known that would be; "stale": there is one, but it may be old. */
export type CurrencyRateState =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'missing' }
  | { status: 'ok'; rate: CurrencyRate }
  | { status: 'stale'; rate: CurrencyRate };

// Each is one and the same object, so that nobody takes the same answer for a new one.
export const IDLE_RATE: CurrencyRateState = { status: 'idle' };
export const LOADING_RATE: CurrencyRateState = { status: 'loading' };
export const MISSING_RATE: CurrencyRateState = { status: 'missing' };
