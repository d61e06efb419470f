import { describe, syncedTableNames, type TableName } from '@quorvelane/domain/tables';
import type { Store } from '../store/store.ts';

/** Written by the server, which records no history of it. */
const WRITTEN_BY_SERVER: ReadonlySet<TableName> = new Set([
  'ai_suggestion_runs',
  'backup_records',
  'currency_rates',
  'patient_appointment_reminder_sends',
  'resolved_permissions',
]);

const isTold = (table: TableName) =>
  describe(table).clinicBy !== undefined &&
  !WRITTEN_BY_SERVER.has(table) &&
  !table.endsWith('_other_currency_amounts') &&
  'created_at' in describe(table).columns;

const depthOf = (table: TableName, above: readonly TableName[] = []): number =>
  above.includes(table)
    ? 0
    : 1 +
      Math.max(
        0,
        ...Object.values(describe(table).columns).map(({ to }) =>
          to ? depthOf(to as TableName, [...above, table]) : 0,
        ),
      );

/** The tables of the history, in an order in which rows come after those that they refer to. */
const toldTables = () => {
  const depths = new Map(syncedTableNames.filter(isTold).map((table) => [table, depthOf(table)]));
  return [...depths.keys()].sort((a, b) => (depths.get(a) ?? 0) - (depths.get(b) ?? 0));
};

/** These rows come first: a team has its rights before it does anything. */
const OF_THE_TEAM: ReadonlySet<TableName> = new Set(['user_organization_associations', 'permission_overrides']);

/** What the clinic plans is written down when the demonstration is made, all at once. */
export const PLANNED_AT_ONCE: readonly TableName[] = [
  'treatments',
  'treatment_tooth_associations',
  'treatment_label_associations',
  'patient_appointments',
  'patient_appointment_status_events',
  'member_blocked_times',
];

export type Moment = { table: TableName; id: string; isEnd: boolean };

const MOMENTS_AT_ONCE = 5000;

type Span = {
  from: string;
  to: string;
  /** The ends of treatments are visited only from this instant on. */
  endsFrom: string;
  /** Members and their rights count as added by this instant. */
  teamBy: string;
};

/**
 * Visits each instant of the span with the rows that were added then, and the treatments that ended. A large clinic has
 * close to a million of them, so SQLite sorts them and they are read some thousand at once.
 */
export const walkMoments = (
  { sqlite }: Store,
  { from, to, endsFrom, teamBy }: Span,
  visit: (at: string, moments: Moment[]) => void,
) => {
  const told = toldTables();
  sqlite.exec('create temp table demo_moments (at text not null, kind integer not null, id text not null) strict');
  try {
    const selections = told.map((table, kind) => {
      const at = OF_THE_TEAM.has(table) ? 'min(created_at, @teamBy)' : 'created_at';
      const upperBound = PLANNED_AT_ONCE.includes(table) ? '< @to' : '<= @to';
      return `select ${at} as at, ${kind} as kind, id from ${table} where created_at >= @from and created_at ${upperBound}`;
    });
    const ended = `select ends_at, ${told.length}, id from treatments
      where ends_at between @endsFrom and @to and ends_at > created_at`;
    sqlite
      .prepare(
        `insert into demo_moments select at, kind, id from (${[...selections, ended].join(' union all ')}) order by at, kind`,
      )
      .run({ from, to, endsFrom, teamBy });

    const next = sqlite.prepare<[number, number], { rowid: number; at: string; kind: number; id: string }>(
      'select rowid, at, kind, id from demo_moments where rowid > ? order by rowid limit ?',
    );
    let instant = '';
    let moments: Moment[] = [];
    const finish = () => {
      if (moments.length > 0) visit(instant, moments);
      moments = [];
    };
    for (
      let page = next.all(0, MOMENTS_AT_ONCE);
      page.length > 0;
      page = next.all(page.at(-1)?.rowid ?? 0, MOMENTS_AT_ONCE)
    ) {
      for (const { at, kind, id } of page) {
        if (at !== instant) finish();
        instant = at;
        moments.push({ table: told[kind] ?? 'treatments', id, isEnd: kind === told.length });
      }
    }
    finish();
  } finally {
    sqlite.exec('drop table demo_moments');
  }
};
