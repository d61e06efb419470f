import { presetFor } from '@quorvelane/domain/countryPresets';
import { acceptedCurrencies, BEFORE_FIRST_RATE } from '@quorvelane/domain/currencies';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { ALL_CURRENCIES, parseEnabledCurrencies } from '@quorvelane/domain/enabledCurrencies';
import { needsConversion, PRICED_TABLES, type PricedTable } from '@quorvelane/domain/otherCurrencies';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { isOfKind, WALLET_TRANSFER_KINDS } from '@quorvelane/domain/transactionKinds';
import { reportFailure } from '../http/reportFailure.ts';
import { inSteps, rest } from '../jobs/inSteps.ts';
import type { AnyRow } from '../store/anyRow.ts';
import { clinicOf, type ReadRow } from '../store/clinicOf.ts';
import { quote } from '../store/clinicTables.ts';
import { perStore } from '../store/perStore.ts';
import type { Rows } from '../store/rows.ts';
import { stableIdBeside } from '../store/stableId.ts';
import type { Store } from '../store/store.ts';
import { makeConverter } from './makeConverter.ts';

const isPriced = (table: TableName): table is PricedTable => table in PRICED_TABLES;
const pricedTables = Object.keys(PRICED_TABLES) as PricedTable[];

/** Under this name the database keeps the first rate of each pair that all prices and payments have met. */
const FIRST_RATES = 'first_rates';

type Lookup = Pick<Rows, 'read' | 'find'>;

/**
 * Currencies in which the money itself was counted: what the patient handed over, or the other side of a transfer.
 * The balances of wallets are sums of these amounts, so a converted one must never replace them.
 */
export const enteredCurrencies = (rows: Lookup, row: AnyRow): string[] => {
  const isTransfer = isOfKind(WALLET_TRANSFER_KINDS, row.kind) && row.transfer_group_id;
  const legs = isTransfer ? rows.find('transactions', { transfer_group_id: String(row.transfer_group_id) }) : [];
  return [row.preferred_display_currency, ...legs.map((leg) => leg.currency)].filter((it) => typeof it === 'string');
};

/** The table whose prices or payments have their amounts in other currencies in this one. */
export const pricedFor = (amounts: TableName): PricedTable | undefined =>
  pricedTables.find((one) => PRICED_TABLES[one].amounts === amounts);

/**
 * Whether the server has converted the amount, so that it is no money that was counted. Doctors' shares are based on
 * such amounts: no device decides them, and the history need not mention them.
 */
export const isConvertedAmount = (rows: Lookup, table: TableName, row: AnyRow): boolean => {
  const priced = pricedFor(table);
  const parent = priced && rows.read(priced, String(row[PRICED_TABLES[priced].key]));
  return !!parent && !enteredCurrencies(rows, parent as unknown as AnyRow).includes(String(row.currency));
};

export type WrittenRow = { table: TableName; before?: AnyRow; after?: AnyRow };

/** Devices go by the amount that was updated last, and their clocks may be ahead. */
const laterThan = (previous: string | null | undefined): string => {
  const now = Date.now();
  const last = previous ? Date.parse(previous) : 0;
  return new Date(last >= now ? last + 1 : now).toISOString();
};

const OWN = 'organization_id = ?';
const OF_PATIENTS = `patient_profile_id in (select id from patient_profiles where ${OWN})`;

/** Selects the prices and payments of a clinic. */
const OF_CLINIC: Record<PricedTable, string> = {
  transactions: OWN,
  lab_services: OWN,
  treatment_type_organization_customizations: OWN,
  treatments: OF_PATIENTS,
  lab_work_items: `treatment_id in (select id from treatments where ${OF_PATIENTS})`,
};

const pricedIdsOf = ({ sqlite }: Store, table: PricedTable, organizationId: string): string[] =>
  sqlite
    .prepare<[string], string>(`select id from ${quote(table)} where ${OF_CLINIC[table]}`)
    .pluck()
    .all(organizationId);

/** The currencies that the clinic has chosen. */
const currenciesIn = (preferences: Partial<AnyRow> | undefined): readonly string[] =>
  parseEnabledCurrencies(preferences?.enabled_currencies as string | undefined, []);

/**
 * The currencies that the clinic has chosen, or else those of its country's preset. Without either, its devices offer
 * every currency, but nobody needs each price in all of them: then there are none here.
 */
const currenciesOf = (rows: Lookup, organizationId: string): readonly string[] => {
  const named = currenciesIn(rows.find('organization_preferences', { organization_id: organizationId })[0]);
  return named.length > 0 ? named : (presetFor(rows.read('organizations', organizationId)?.country)?.currencies ?? []);
};

const makeRenewer = (rows: Rows) => {
  const convert = makeConverter(rows);
  const enabled = new Map<string, readonly string[]>();
  const enabledIn = (organizationId: string) => {
    const known = enabled.get(organizationId) ?? currenciesOf(rows, organizationId);
    enabled.set(organizationId, known);
    return known;
  };

  /** `missing`: adds the amounts in these currencies, and leaves those that are there as they are, if they are right. */
  return (
    { table, after }: WrittenRow,
    missing?: readonly string[],
    isWrong?: (from: unknown, to: string) => boolean,
  ): void => {
    const organizationId = isPriced(table) && after && clinicOf(rows.read as ReadRow, table, after);
    if (!organizationId) return;
    const { amounts, key, ...columns } = PRICED_TABLES[table];
    const amount = after[columns.amount];
    const currency = after[columns.currency];
    const entered = enteredCurrencies(rows, after);
    const at = String(after.paid_at ?? after.updated_at ?? new Date().toISOString());
    const known = rows.find(amounts, { [key]: after.id }) as unknown as AnyRow[];
    const wanted = typeof amount === 'number' && typeof currency === 'string' ? enabledIn(organizationId) : [];

    for (const target of missing ?? new Set([...wanted, ...known.map((row) => String(row.currency))])) {
      const current = known.find((row) => row.currency === target);
      if (entered.includes(target) || (missing && current && !isWrong?.(currency, target))) continue;
      const converted =
        wanted.includes(target) && target !== currency
          ? convert(organizationId, amount as number, currency as string, target, at)
          : null;
      if (converted === null) {
        if (current) rows.remove(amounts, current.id);
        continue;
      }
      const updatedAt = laterThan(current?.updated_at as string | null);
      rows.write(amounts, {
        id: current?.id ?? stableIdBeside(after.id, amounts, target),
        [key]: after.id,
        currency: target,
        amount: converted,
        created_at: current?.created_at ?? updatedAt,
        updated_at: updatedAt,
      } as StoredRow<TableName>);
    }
  };
};

/** The most amounts that are added at once, while everybody else waits. */
const MOST_AT_ONCE = 2000;
/** Under this name the database keeps which currencies large clinics have added, until all is converted. */
const ADDED_CURRENCIES = 'added_currencies';

/** After a failure, as by a full disk. */
const TRY_AGAIN_MS = 10 * MINUTE_MS;

type Added = { organizationId: string; currencies: readonly string[] };

/** Currencies that large clinics have added. The first entry may be in work: what is added meanwhile stands behind it. */
const addedCurrenciesOf = perStore((store) => {
  const read = (): Added[] => JSON.parse(store.remember(ADDED_CURRENCIES, () => '[]'));
  const write = (list: readonly Added[]) => void store.replace(ADDED_CURRENCIES, JSON.stringify(list));
  let onNote = () => {};
  return {
    first: () => read()[0],
    note: ({ organizationId, currencies }: Added) => {
      const [first, ...waiting] = read();
      const same = waiting.find((one) => one.organizationId === organizationId);
      const others = waiting.filter((one) => one !== same);
      const all = [...new Set([...(same?.currencies ?? []), ...currencies])];
      write([...(first ? [first] : []), ...others, { organizationId, currencies: all }]);
      onNote();
    },
    removeFirst: () => write(read().slice(1)),
    /** Called within the transaction that adds a currency. */
    listen: (listener: () => void) => {
      onNote = listener;
    },
  };
});

/**
 * Keeps each price and payment also in the clinic's other currencies, at the rate of its day, so that a sum in one
 * currency leaves nothing out. `written` holds all that was written together, by table and id.
 */
export const renewOtherCurrencyAmounts = (store: Store, rows: Rows, written: ReadonlyMap<string, WrittenRow>): void => {
  const renew = makeRenewer(rows);
  const isRenewed = ({ table, before, after }: WrittenRow) =>
    isPriced(table) && after && (!before || needsConversion(table, before, after));
  for (const row of written.values()) {
    const { table, before, after } = row;
    if (isRenewed(row)) renew(row);
    if (table === 'organization_preferences' && after) {
      const currencies = currenciesIn(after).filter((currency) => !currenciesIn(before).includes(currency));
      if (currencies.length === 0) continue;
      const organizationId = String(after.organization_id);
      const old = pricedTables.flatMap((table) =>
        pricedIdsOf(store, table, organizationId).flatMap((id) => {
          const own = written.get(`${table}/${id}`);
          return own && isRenewed(own) ? [] : { table, id };
        }),
      );
      if (old.length * currencies.length > MOST_AT_ONCE) {
        addedCurrenciesOf(store).note({ organizationId, currencies });
        continue;
      }
      for (const { table, id } of old) renew({ table, after: rows.read(table, id) as AnyRow }, currencies);
    }
  }
};

/** Converts what large clinics had entered before they added a currency, little by little; returns what ends it. */
export const keepAddedCurrencies = ({ store, rows }: { store: Store; rows: Rows }): (() => Promise<void>) => {
  const added = addedCurrenciesOf(store);
  const ending = new AbortController();
  let working: Promise<void> | undefined;
  let again: NodeJS.Timeout | undefined;

  const convert = async () => {
    try {
      // Whoever adds a currency is answered first.
      await rest(ending.signal);
      for (let next = added.first(); next; next = added.first()) {
        const { organizationId, currencies } = next;
        const renew = makeRenewer(rows);
        for (const table of pricedTables) {
          await inSteps(store, ending.signal, pricedIdsOf(store, table, organizationId), (id) => {
            const after = rows.read(table, id) as AnyRow | undefined;
            if (after) renew({ table, after }, currencies);
          });
        }
        added.removeFirst();
      }
    } catch (error) {
      if (ending.signal.aborted) return;
      reportFailure('Converting into added currencies', error);
      again = setTimeout(begin, TRY_AGAIN_MS).unref();
    } finally {
      working = undefined;
    }
  };
  const begin = () => {
    working ??= convert();
  };
  added.listen(begin);
  begin();
  return async () => {
    ending.abort();
    clearTimeout(again);
    await working;
  };
};

/**
 * Once a pair of currencies has its first rate: converts what all clinics entered before that. If that rate was mistyped,
 * all of it is converted anew: other rates stand for a day, but this one for all that the clinic ever took.
 */
export const addMissingAmounts = async (store: Store, rows: Rows, signal: AbortSignal): Promise<void> => {
  const first = rows
    .find('currency_rates', { organization_id: null, timestamp: BEFORE_FIRST_RATE.toISOString() })
    .map((rate) => [`${rate.one_of_currency}/${rate.equals_x_of_currency}`, rate.buy_rate] as const);
  const rated = JSON.stringify(first.sort(([one], [other]) => (one < other ? -1 : 1)));
  const met = store.remember(FIRST_RATES, () => '[]');
  if (met === rated) return;
  const former = new Map<string, number | null>(JSON.parse(met));
  const corrected = new Set(
    first.flatMap(([pair, rate]) => (former.has(pair) && former.get(pair) !== rate ? pair : [])),
  );
  const isWrong = (from: unknown, to: string) =>
    acceptedCurrencies(String(from)).some((one) =>
      acceptedCurrencies(to).some((other) => corrected.has(`${one}/${other}`) || corrected.has(`${other}/${one}`)),
    );
  const renew = makeRenewer(rows);
  for (const table of pricedTables) {
    const ids = store.sqlite
      .prepare<[], string>(`select id from ${quote(table)}`)
      .pluck()
      .all();
    await inSteps(store, signal, ids, (id) => {
      const after = rows.read(table, id) as AnyRow | undefined;
      if (after) renew({ table, after }, ALL_CURRENCIES, isWrong);
    });
  }
  store.replace(FIRST_RATES, rated);
};
