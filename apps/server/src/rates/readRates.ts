import { readFile } from 'node:fs/promises';
import { LEGACY_SYP, LEGACY_SYP_PER_REDENOMINATED_SYP, REDENOMINATED_SYP } from '@quorvelane/domain/currencies';
import { isCurrency } from '@quorvelane/domain/enabledCurrencies';
import type { Enum } from '@quorvelane/domain/enums';
import { z } from 'zod';
import { fetchable } from '../http/fetchable.ts';

/** What one US dollar gives. */
export type UnitsPerDollar = ReadonlyMap<Enum<'Currency'>, number>;

/** `fault`: what is wrong with rates that were left out. */
type DayRates = { units: UnitsPerDollar; fault?: string };

const EXAMPLE = 'as in {"EUR": 0.86}';

const LONGEST_WAIT_MS = 30_000;

/** Either the currencies alone, as a clinic writes them, or the form that services of exchange rates have. */
const ratesInput = z.record(z.string(), z.unknown()).transform((content, context) => {
  const base = content.base ?? content.base_code ?? 'USD';
  const rates = z.record(z.string(), z.unknown()).safeParse(content.rates ?? content).data;
  if (base === 'USD' && rates) return rates;
  context.addIssue({ code: 'custom', message: 'RATES_URL must give the units of each currency for one dollar' });
  return z.NEVER;
});

/**
 * Sources go on saying "SYP" for either pound, and a dollar gives a hundred times as many old ones as new ones: some
 * 12,000 or 120. Taken for the other, all that patients owe would be wrong by as much.
 */
const FEWEST_OLD_POUNDS = 1000;

export const parseRates = (text: string): DayRates => {
  const rates = ratesInput.parse(JSON.parse(text));
  const units = new Map<Enum<'Currency'>, number>([['USD', 1]]);
  const wrong: string[] = [];
  for (const [code, value] of Object.entries(rates)) {
    if (!isCurrency(code)) continue;
    if (typeof value === 'number' && value > 0 && Number.isFinite(value)) units.set(code, value);
    else wrong.push(code);
  }
  const fault = wrong[0] && `RATES_URL needs a number without quotes for ${wrong.join(', ')}, ${EXAMPLE}`;
  const pounds = units.get(LEGACY_SYP);
  if (pounds && !units.has(REDENOMINATED_SYP)) {
    const isOld = pounds >= FEWEST_OLD_POUNDS;
    units.set(REDENOMINATED_SYP, isOld ? pounds / LEGACY_SYP_PER_REDENOMINATED_SYP : pounds);
  }
  units.delete(LEGACY_SYP);
  if (units.size === 1) throw new Error(fault ?? `RATES_URL names no currency, ${EXAMPLE}`);
  return { units, fault };
};

/** Reads the rates of the day from a service, or from a file that somebody keeps (`file:`). */
export const readRates = async (address: string): Promise<DayRates> => {
  if (address.startsWith('file:')) return parseRates(await readFile(new URL(address), 'utf8'));
  const { href, headers } = fetchable(address);
  const answer = await fetch(href, { headers, signal: AbortSignal.timeout(LONGEST_WAIT_MS) });
  if (!answer.ok) throw new Error(`The service of exchange rates answers ${answer.status}`);
  return parseRates(await answer.text());
};
