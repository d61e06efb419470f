import type { Enum } from '@quorvelane/domain/enums';

type Currency = Enum<'Currency'>;

/** From this day on, a hundred old Syrian pounds are one new pound. */
export const NEW_POUND_SINCE = '2026-01-01';

export const poundOn = (instant: string): 'SYP' | 'SYP_adjusted2026' =>
  instant.slice(0, 10) < NEW_POUND_SINCE ? 'SYP' : 'SYP_adjusted2026';

/** Nobody asks for odd amounts of these. */
const STEPS: Readonly<Partial<Record<Currency, number>>> = { SYP: 5000, SYP_adjusted2026: 50, AED: 5, SAR: 5, EGP: 50 };

export const makeRound = (amount: number, currency: Currency): number => {
  const step = STEPS[currency] ?? 1;
  return Math.round(amount / step) * step;
};
