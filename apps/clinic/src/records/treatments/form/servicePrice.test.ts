/*
 * Checks priceAfter as a pure function, with one table row for each situation. A row gives the
 * entered price, the service and number of teeth before and after the user's choice, and the price
 * to expect, where undefined means that the entered price stays. The exchange rates come from a
 * stub, so the expected amounts can be worked out by hand.
 */
import { expect, it } from 'vitest';
import type { Convert } from '#/records/money/rates/usePriceInCurrency';
import { type Price, type Priced, priceAfter, type ServicePrice } from './servicePrice';

/**
 * The rows share these objects because priceAfter compares services by identity: an equal copy
 * would count as another service and set its own price.
 */
const crown: ServicePrice = { amount: 140, currency: 'USD', unit: 'tooth' };
const cleaning: ServicePrice = { amount: 25, currency: 'USD', unit: null };
const advice: ServicePrice = { amount: null, currency: null, unit: null };
const usd = (amount: Price['amount']): Price => ({ amount, currency: 'USD' });
const nothing: Price = { amount: null, currency: '' };
/**
 * An amount already in the wanted currency is unchanged, and into SYP it is multiplied by 10,000.
 * Other pairs have no rate, so 140 USD is 1,400,000 SYP but null in EUR.
 */
const convert: Convert = ({ amount, currency }, wanted) =>
  currency === wanted ? amount : wanted === 'SYP' ? amount * 10_000 : null;
const of = (service: ServicePrice | undefined, toothCount: number): Priced => ({ service, toothCount });

// With 250 agreed for two crowns, a third tooth adds its listed 140 to make 390, while going down
// to one keeps half, 125. Without a rate the agreed price is scaled instead: 130 EUR × 2 / 1 = 260
// EUR.
it.each<[string, Price, Priced, Priced, Price | undefined]>([
  ['the first service', nothing, of(undefined, 2), of(crown, 2), usd(280)],
  ['the first service, without teeth', nothing, of(undefined, 0), of(crown, 0), usd(140)],
  ['a second tooth', usd(140), of(crown, 1), of(crown, 2), usd(280)],
  ['fewer teeth', usd(420), of(crown, 3), of(crown, 1), usd(140)],
  ['a further tooth, after a discount', usd(250), of(crown, 2), of(crown, 3), usd(390)],
  ['a further tooth, after the listed price was raised', usd(200), of(crown, 2), of(crown, 4), usd(480)],
  ['fewer teeth, after a discount', usd(250), of(crown, 2), of(crown, 1), usd(125)],
  ['the first teeth, after the price was edited', usd(250), of(crown, 0), of(crown, 3), undefined],
  ['more teeth, when nothing was charged', usd(0), of(crown, 2), of(crown, 3), undefined],
  ['more teeth, after a discount on a service with one price', usd(20), of(cleaning, 1), of(cleaning, 2), usd(20)],
  ['other teeth, after the price was cleared', usd(''), of(crown, 2), of(crown, 3), undefined],
  [
    'a second tooth in a currency without a rate',
    { amount: 130, currency: 'EUR' },
    of(crown, 1),
    of(crown, 2),
    { amount: 260, currency: 'EUR' },
  ],
  [
    'a second tooth, after a discount in another currency',
    { amount: 1_000_000, currency: 'SYP' },
    of(crown, 1),
    of(crown, 2),
    { amount: 2_400_000, currency: 'SYP' },
  ],
  [
    'a second tooth, converted',
    { amount: 1_400_000, currency: 'SYP' },
    of(crown, 1),
    of(crown, 2),
    { amount: 2_800_000, currency: 'SYP' },
  ],
  ['more teeth, for a service with one price', usd(25), of(cleaning, 1), of(cleaning, 2), usd(25)],
  ['another service, after the price was edited', usd(250), of(crown, 2), of(cleaning, 2), usd(25)],
  ['a service without a price', usd(280), of(crown, 2), of(advice, 2), usd(null)],
  ['a service without a price, after the price was edited', usd(250), of(crown, 2), of(advice, 2), undefined],
  ['other teeth, before the service has loaded', usd(250), of(undefined, 1), of(undefined, 2), undefined],
])('updates the price after choosing %s', (_, entered, before, now, price) => {
  expect(priceAfter(entered, before, now, convert)).toEqual(price);
});
