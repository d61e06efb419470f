import type { JSHandle } from 'playwright-core';
import { dbHelpers } from '../../apps/clinic/src/library/data/dbHelpers.ts';
import { createBuildWalletTotalsByWalletQuery } from '../../apps/clinic/src/records/money/walletTotals/walletTotalsQueries.ts';
import { createBuildPatientNamesQuery } from '../../apps/clinic/src/records/patients/filters/patientNamesQueries.ts';
import { createBuildTreatmentTypeComboboxQuery } from '../../apps/clinic/src/records/services/list/createBuildTreatmentTypeComboboxQuery.ts';
import { createBuildTreatmentFilterOptionsQuery } from '../../apps/clinic/src/records/treatments/filters/createBuildTreatmentFilterOptionsQuery.ts';
import { createBuildPatientTreatmentsQuery } from '../../apps/clinic/src/records/treatments/list/createBuildPatientTreatmentsQuery.ts';
import { EMPTY_PATIENT_TREATMENTS_FILTERS } from '../../apps/clinic/src/records/treatments/list/patientTreatmentsFilters.ts';
import { builder, type Query, toQuery } from '../../e2e/support/compileQuery.ts';
import type { DataSystem } from '../../e2e/support/dataSystemOf.ts';

const medianOf = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)] ?? Number.NaN;

/** Repeats the work until its time has settled; milliseconds. */
export const measure = async (work: () => unknown, runs = 30): Promise<number> => {
  const times: number[] = [];
  for (let run = -5; run < runs; run++) {
    const startedAt = performance.now();
    await work();
    if (run >= 0) times.push(performance.now() - startedAt);
  }
  return medianOf(times);
};

/** The same in the page, where the measured queries run one after the other. */
export const measureInPage = async (system: JSHandle<DataSystem>, queries: readonly Query[], runs = 30) =>
  medianOf(
    await system.evaluate(
      async ({ powersync }, { queries, runs }) => {
        const times: number[] = [];
        for (let run = -5; run < runs; run++) {
          const startedAt = performance.now();
          for (const { sql, parameters } of queries) await powersync.getAll(sql, parameters);
          if (run >= 0) times.push(performance.now() - startedAt);
        }
        return times;
      },
      { queries, runs },
    ),
  );

/** What the application asks its database while `act` goes on: whatever a screen really needs, however it is built. */
export const recordQueries = async (system: JSHandle<DataSystem>, act: () => Promise<unknown>): Promise<Query[]> => {
  const recording = await system.evaluateHandle(({ powersync }) => {
    const queries: Query[] = [];
    const { getAll } = powersync;
    powersync.getAll = (sql, parameters = []) => {
      queries.push({ sql, parameters });
      return getAll.call(powersync, sql, parameters) as never;
    };
    return { queries, stop: () => Object.assign(powersync, { getAll }) };
  });
  await act();
  return recording.evaluate(({ queries, stop }) => {
    stop();
    return queries;
  });
};

/** The query behind the list that is on screen: of all that depend on the table, the one with the most rows. */
export const recordListQuery = async (system: JSHandle<DataSystem>, table: string): Promise<Query> => {
  const queries = await recordQueries(system, () =>
    system.evaluate(async ({ powersync }, table) => {
      // Tells the screens of a change that is none.
      await powersync.execute(`update ps_data__${table} set data = data where id = (select min(id) from ${table})`);
      await new Promise((resolve) => setTimeout(resolve, 3000));
    }, table),
  );
  const counted = await system.evaluate(
    ({ powersync }, queries) =>
      Promise.all(
        queries.map(async (query) => ({
          query,
          rows: (await powersync.getAll(query.sql, query.parameters)).length,
        })),
      ),
    queries,
  );
  const [longest] = counted.sort((a, b) => b.rows - a.rows);
  if (!longest?.rows) throw new Error(`No list of ${table} is on screen`);
  return longest.query;
};

export const recordSearch = (system: JSHandle<DataSystem>, term: string) =>
  recordQueries(system, () =>
    system.evaluate((data, term) => data.searchTableHighlight('patient_profiles', term), term),
  );

/**
 * A clinic's appointments between two instants, with all that a calendar shows of them. What is found by another
 * column than its id has a sub-query: a left join would read its whole table for each appointment.
 */
export const weekQuery = (organizationId: string, from: string, to: string): Query => ({
  sql: `
    select a.id, a.starts_at, a.ends_at, a.status, a.notes, p.first_name, p.last_name,
      chair.name as chair, chair.hex_color, t.amount, t.currency,
      coalesce((select name from treatment_type_organization_customizations
        where treatment_type_id = type.id and organization_id = p.organization_id), type.name) as service,
      (select first_name from user_profiles where user_id = member.user_id) as doctor,
      (select json_group_array(tooth_id) from treatment_tooth_associations where treatment_id = t.id) as teeth
    from patient_appointments as a
    join patient_profiles as p on p.id = a.patient_profile_id
    left join treatments as t on t.id = a.treatment_id
    left join treatment_types as type on type.id = t.treatment_type_id
    left join chairs as chair on chair.id = a.assigned_chair_id
    left join user_organization_associations as member on member.id = a.assigned_organization_member_id
    where a.starts_at >= ? and a.starts_at < ? and p.organization_id = ?
    order by a.starts_at`,
  parameters: [from, to, organizationId],
});

/** All that a patient's page shows of the patient's treatments. */
export const patientTreatmentsQuery = (patientId: string): Query => {
  const everything = { own: true, others: true };
  const viewer = { bills: { memberId: 'owner', ...everything }, prices: everything, toothNumbering: 'uns' } as const;
  const build = createBuildPatientTreatmentsQuery(patientId, EMPTY_PATIENT_TREATMENTS_FILTERS, '', viewer);
  return toQuery(build(builder, 'sqlite3', dbHelpers));
};

/** What lies in each of the clinic's wallets. */
export const walletTotalsQuery = (organizationId: string): Query =>
  toQuery(createBuildWalletTotalsByWalletQuery(organizationId)(builder));

/** The services to choose from. */
export const priceListQuery = (organizationId: string): Query =>
  toQuery(createBuildTreatmentTypeComboboxQuery(organizationId, { hideArchived: true })(builder));

/** The first patients, and one patient's treatments, by which a list can be filtered. */
export const filterChoicesQueries = (organizationId: string, patientProfileId: string) => ({
  patients: toQuery(createBuildPatientNamesQuery(organizationId)(builder).limit(50)),
  treatments: toQuery(
    createBuildTreatmentFilterOptionsQuery({ organizationId, patientProfileId })(builder, 'sqlite3', dbHelpers),
  ),
});
