import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { pickClosestCurrencyRate } from '@quorvelane/domain/currencies';
import { DAY_MS, HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { makeServices, type Services } from '../services.ts';
import { applyChange } from '../sync/applyChange.ts';
import { publicly } from '../test/fetchPublicly.ts';
import { keepRates } from './keepRates.ts';
import { parseRates } from './readRates.ts';
import { saveRates } from './saveRates.ts';

const START = Date.parse('2027-03-05T10:00:00.000Z');

let folder: string;
let services: Services;
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date', 'setInterval', 'clearInterval'], now: START });
  folder = mkdtempSync(join(tmpdir(), 'quorvelane-rates-'));
});
afterEach(() => {
  vi.useRealTimers();
  services?.store.close();
  rmSync(folder, { recursive: true });
});

const open = (ratesUrl?: string) => {
  services = makeServices(folder, () => publicly.origin, undefined, { ...publicly, ratesUrl });
};
const rateAt = (paidAt: Date, fromCurrency: string, toCurrency: string) => {
  const known = services.rows
    .find('currency_rates', {})
    .filter(({ timestamp }) => (timestamp ?? '') <= paidAt.toISOString())
    .sort((a, b) => ((a.timestamp ?? '') < (b.timestamp ?? '') ? 1 : -1));
  return pickClosestCurrencyRate(known, { paidAt, fromCurrency, toCurrency });
};

it('asks a service with the password in its address, and writes that nowhere', async () => {
  const failures = vi.spyOn(console, 'error').mockReturnValue();
  const service = createServer(({ headers }, response) => {
    response.writeHead(headers.authorization === `Basic ${btoa('clinic:secret')}` ? 200 : 401).end('{"EUR": 0.8}');
  }).listen(0, '127.0.0.1');
  await once(service, 'listening');
  open(`http://clinic:secret@127.0.0.1:${(service.address() as AddressInfo).port}/`);
  const end = keepRates(services);
  await vi.waitFor(() => expect(rateAt(new Date(), 'USD', 'EUR')?.buy_rate).toBe(0.8));
  end();
  service.close();
  expect(failures).not.toHaveBeenCalled();
  failures.mockRestore();
});

it('makes up no rate near real patients', () => {
  open();
  keepRates(services)();
  expect(services.rows.find('currency_rates', {})).toEqual([]);
});

it('follows a file that the clinic writes, and keeps the last rates while it is broken', async () => {
  const file = join(folder, 'rates.json');
  const dollar = () => rateAt(new Date(), 'USD', 'SYP_adjusted2026')?.buy_rate;
  writeFileSync(file, '{"SYP_adjusted2026": 118, "EUR": 0.8}');
  open(pathToFileURL(file).href);
  const end = keepRates(services);
  await vi.waitFor(() => expect(dollar()).toBe(118));
  expect(rateAt(new Date(), 'EUR', 'SYP_adjusted2026')?.buy_rate).toBeCloseTo(147.5);

  writeFileSync(file, '{"SYP_adjusted2026": 121}');
  vi.advanceTimersByTime(HOUR_MS);
  await vi.waitFor(() => expect(dollar()).toBe(121));

  const failures = vi.spyOn(console, 'error').mockReturnValue();
  writeFileSync(file, '{"SYP_adjusted2026": ');
  vi.advanceTimersByTime(2 * DAY_MS);
  await vi.waitFor(() => expect(failures).toHaveBeenCalled());
  // Whoever wrote the file reads a sentence, not where in the program it was read.
  expect(failures.mock.lastCall).toEqual(['Renewing the exchange rates:', expect.stringContaining('JSON')]);
  expect(rateAt(new Date(), 'USD', 'SYP_adjusted2026')).toMatchObject({
    buy_rate: 121,
    timestamp: new Date('2027-03-05T00:00:00.000Z'),
  });
  failures.mockRestore();
  end();
});

it('lets the first rate stand for all days before it, also for what was entered without one', async () => {
  const file = join(folder, 'rates.json');
  open(pathToFileURL(file).href);
  const paidAt = new Date(START - 90 * DAY_MS);
  const clinic: Partial<StoredRow<'organizations'>> = { name: 'عيادة', country: 'SY' };
  applyChange(services, null, { table: 'organizations', id: 'clinic', row: clinic });
  const money = { organization_id: 'clinic', amount: 11_800, currency: 'SYP_adjusted2026' } as const;
  const enter = (id: string) =>
    applyChange(services, null, { table: 'transactions', id, row: { ...money, paid_at: paidAt.toISOString() } });
  enter('paid');
  const worth = (id: string) =>
    services.rows
      .find('transaction_other_currency_amounts', { transaction_id: id })
      .map(({ amount, currency }) => [amount, currency]);
  expect(worth('paid')).toEqual([]);

  // Corrected within the day: what was typed first stands for no day.
  for (const rate of [118, 100]) {
    writeFileSync(file, `{"SYP": ${rate}}`);
    const end = keepRates(services);
    await vi.waitFor(() => expect(rateAt(paidAt, 'USD', 'SYP_adjusted2026')?.buy_rate).toBe(rate));
    await vi.waitFor(() => expect(worth('paid')).toEqual([[11_800 / rate, 'USD']]));
    await end();
  }
  enter('late');
  expect(worth('late')).toEqual([[118, 'USD']]);

  writeFileSync(file, '{"SYP": 200}');
  vi.advanceTimersByTime(DAY_MS);
  const end = keepRates(services);
  await vi.waitFor(() => expect(rateAt(new Date(), 'USD', 'SYP_adjusted2026')?.buy_rate).toBe(200));
  expect(rateAt(paidAt, 'USD', 'SYP_adjusted2026')?.buy_rate).toBe(100);
  await end();
});

it.each([
  ['a file of a clinic', { EUR: 0.86, SYP_adjusted2026: 118 }, 118],
  ['a service that still gives old pounds', { base_code: 'USD', rates: { USD: 1, SYP: 11_800, XAU: 0.0002 } }, 118],
  ['a service that gives new pounds', { base: 'USD', rates: { SYP: 118.5 } }, 118.5],
])('reads %s', (_, content, pounds) => {
  expect(parseRates(JSON.stringify(content)).units.get('SYP_adjusted2026')).toBe(pounds);
});

it('takes no rate in quotes, says so, and renews the others', async () => {
  const file = join(folder, 'rates.json');
  writeFileSync(file, '{"SYP": "118", "EUR": 0.8}');
  open(pathToFileURL(file).href);
  const failures = vi.spyOn(console, 'error').mockReturnValue();
  const end = keepRates(services);
  await vi.waitFor(() => expect(failures.mock.lastCall?.join()).toContain('a number without quotes for SYP'));
  expect(rateAt(new Date(), 'USD', 'EUR')?.buy_rate).toBe(0.8);
  expect(rateAt(new Date(), 'USD', 'SYP_adjusted2026')).toBeNull();
  end();
  failures.mockRestore();
});

it.each([{ base: 'EUR', rates: { USD: 1.16 } }, { error: 'quota' }, [], { EUR: -1 }])('refuses %j', (content) => {
  expect(() => parseRates(JSON.stringify(content))).toThrow();
});

it('has a rate for each payment of a year, though the server was off now and then, and few rows', () => {
  open();
  const isOff = (day: number) => day % 8 < 2 || day % 97 < 4;
  for (let day = 0; day < 365; day++) {
    if (!isOff(day))
      saveRates(
        services,
        new Map([
          ['USD', 1],
          ['SYP_adjusted2026', 118 + day],
        ]),
        new Date(START + day * DAY_MS),
      );
  }
  const now = START + 364 * DAY_MS;
  const ages = Array.from({ length: 183 }, (_, age) => {
    const paidAt = new Date(now - age * DAY_MS);
    return (paidAt.getTime() - Number(rateAt(paidAt, 'USD', 'SYP_adjusted2026')?.timestamp)) / DAY_MS;
  });
  expect(Math.max(...ages)).toBeLessThan(16);
  expect(services.rows.find('currency_rates', {}).length).toBeLessThan(40);
});
