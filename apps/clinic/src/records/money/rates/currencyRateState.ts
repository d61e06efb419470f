import type { CurrencyRate } from '@quorvelane/domain/currencies';

/**
 * The state of a rate. "idle": no rate is needed, or the currencies are not known yet; "stale": the rate may be
 * outdated.
 */
export type CurrencyRateState =
  | { status: 'idle' }
  | { status: 'loading' }
  | { status: 'missing' }
  | { status: 'ok'; rate: CurrencyRate }
  | { status: 'stale'; rate: CurrencyRate };

// Constants, so that equal states are the same object.
export const IDLE_RATE: CurrencyRateState = { status: 'idle' };
export const LOADING_RATE: CurrencyRateState = { status: 'loading' };
export const MISSING_RATE: CurrencyRateState = { status: 'missing' };
