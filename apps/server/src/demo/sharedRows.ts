/*
 * Builds the rows that belong to no single clinic: weekly exchange rates, catalogue services with
 * their Arabic names, and tips. `sharedRows` joins the three lists and writes nothing itself; the
 * caller gets plain row changes. Days are counted from today, so `firstDay` is negative and
 * decides how far back the rates reach. Ids are built from what identifies a row, such as the base
 * name of a service, which lets other code work them out without a lookup.
 */
import { Constants, type Enum } from '@quorvelane/domain/enums';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';
import type { Calendar } from './calendar.ts';
import { poundOn, UNITS_ELSEWHERE, UNITS_PER_DOLLAR } from './content/currencies.ts';
import { OTHER_SHARED_SERVICES, SERVICES, type ToothPlace } from './content/services.ts';
import type { Currency } from './draft.ts';

/**
 * The type parameter checks the columns against the table; the cast then widens the row, so that
 * changes to different tables fit in one list. A missing column goes unnoticed because the row is
 * partial.
 */
const change = <T extends TableName>(table: T, id: string, row: Partial<StoredRow<T>>): RowChange => ({
  table,
  id,
  row: row as RowChange['row'],
});

export const sharedServiceId = (base: string) => stableId('shared-service', base);

/** What the dollar and the euro were worth each week; both rose by a tenth of a percent from one to the next. */
const rates = (calendar: Calendar, firstDay: number): RowChange[] => {
  // One week more than needed, so that the oldest rate lies before the first day: -400 gives 58 +
  // 1 = 59, and the last rate falls on day -413.
  const weeks = Math.ceil(-firstDay / 7) + 1;
  return Array.from({ length: weeks + 1 }, (_, week) => {
    const timestamp = calendar.past(-7 * week, 8 * 60);
    const pound = poundOn(timestamp);
    const rate = (from: Currency, to: Currency, units: number) =>
      change('currency_rates', stableId('rate', from, to, String(week)), {
        one_of_currency: from,
        equals_x_of_currency: to,
        buy_rate: Number(units.toPrecision(6)),
        sell_rate: Number((units * 1.01).toPrecision(6)),
        source: to === pound ? 'sp_today' : 'exchangerate_api',
        timestamp,
        created_at: timestamp,
        updated_at: timestamp,
      });
    // Week 0 is today, so going back lowers the value: 10 weeks ago it was 0.99 of today's.
    const inPounds = UNITS_PER_DOLLAR[pound] * (1 - week * 0.001);
    const local = [
      rate('USD', pound, inPounds),
      rate('EUR', pound, inPounds / UNITS_PER_DOLLAR.EUR),
      rate('USD', 'EUR', UNITS_PER_DOLLAR.EUR),
    ];
    // For clinics elsewhere it's enough that every payment finds a rate.
    const isFirstOrLast = week === 0 || week === weeks;
    const elsewhere = isFirstOrLast ? (Object.entries(UNITS_ELSEWHERE) as [Currency, number][]) : [];
    return [...local, ...elsewhere.map(([currency, units]) => rate('USD', currency, units))];
  }).flat();
};

const RESTRICTIONS: Readonly<Partial<Record<ToothPlace, Enum<'treatments_restrictions'>>>> = {
  front: 'anterior',
  back: 'posterior',
  wisdom: 'posterior',
  milk: 'primary_dentition',
};

const services = (times: { created_at: string; updated_at: string }): RowChange[] => {
  // Services without a `base` drop out here, which also narrows its type for the id below.
  const offered = SERVICES.flatMap(({ base, name, place }) => (base ? [{ base, name, place }] : []));
  const others = OTHER_SHARED_SERVICES.map(([base, name]) => ({ base, name, place: undefined }));
  return [...offered, ...others].flatMap(({ base, name, place }): RowChange[] => {
    const id = sharedServiceId(base);
    // Without a place, or with one that the map lacks, the service is stored with null
    // restrictions.
    const restriction = place && RESTRICTIONS[place];
    return [
      change('treatment_types', id, {
        name: base,
        restrictions: restriction ? JSON.stringify([restriction]) : null,
        ...times,
      }),
      change('treatment_types_translations', stableId('shared-service', base, 'ar_SY'), {
        treatment_type_id: id,
        locale: 'ar_SY',
        name,
        ...times,
      }),
    ];
  });
};

/** What every clinic gets from the service itself: exchange rates, a catalogue, and the notes on what is new. */
export const sharedRows = (calendar: Calendar, firstDay: number): RowChange[] => {
  const timesOf = (day: number) => ({ created_at: calendar.at(day, 0), updated_at: calendar.at(day, 0) });
  const tips = Constants.public.Enums.tip_type.map((type, index): RowChange => {
    // Tips come 20 days apart: the first on day -200, the fourth on day -140.
    const times = timesOf(-200 + index * 20);
    return change('tips', tipId(type), { type, intrusive: 0, viewable_from: times.created_at, ...times });
  });
  return [...rates(calendar, firstDay), ...services(timesOf(firstDay)), ...tips];
};

/**
 * Defined below its use, which works because `sharedRows` is called after the module has loaded.
 */
export const tipId = (type: Enum<'tip_type'>) => stableId('tip', type);
