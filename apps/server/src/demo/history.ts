import { makeCalendar } from '../sampleClinics/calendar.ts';
import type { Services } from '../services.ts';
import { findAuthors } from './historyAuthors.ts';
import { spreadBookings } from './historyBookings.ts';
import { walkMoments } from './historyMoments.ts';
import { makeUpStories } from './historyStories.ts';
import { makeTeller } from './historyTeller.ts';
import { importContacts } from './importContacts.ts';
import { openDay } from './openDay.ts';
import { rememberRows } from './rememberRows.ts';

const DAYS = 60;
const IMPORT_DAY = -54;

type Options = {
  /** Whether the history goes back to the first row, and not only over the last days. */
  isWhole?: boolean;
  /** Whether to add forty patients, so that the history has an import. */
  hasImport: boolean;
  now: Date;
};

/**
 * Gives the demonstration clinics a history, once for each database: who added their rows, and what else was done on
 * the last days. It ends where the recorded history begins.
 */
export const tellHistory = (services: Services, clinicId: string, { isWhole, hasImport, now }: Options): void => {
  const { store } = services;
  const { sqlite } = store;
  const rows = rememberRows(services.rows);
  const firstOf = (sql: string) => sqlite.prepare<[], string | null>(sql).pluck().get() ?? undefined;

  store.transaction(() => {
    if (!store.replace('demo_history', 'told')) return;
    const recordedSince = firstOf('select min(created_at) from audit_log');
    // The last appointments were all written down when the demonstration was made.
    const madeAt = firstOf('select max(created_at) from patient_appointments');
    const end = [recordedSince, madeAt].reduce<string>((a, b) => (b && b < a ? b : a), now.toISOString());
    const calendar = makeCalendar(new Date(end));
    if (hasImport) importContacts(services, clinicId, calendar, openDay(calendar, IMPORT_DAY));

    // Pages of the history go by the order in which it was written: what is there already gets new numbers at the end.
    sqlite.exec('create temp table demo_recorded as select * from audit_log; delete from audit_log');

    const recentSince = calendar.at(-DAYS, 0);
    const authors = findAuthors(rows, clinicId);
    const { stories, firstVersions } = makeUpStories({ rows, clinicId, calendar, authors });
    const { tell, tellMoments } = makeTeller(services, rows, { firstVersions, recentSince, isWhole });

    const happenings = [
      ...stories.map((story) => ({ at: story.at, tell: () => tell(clinicId, story) })),
      ...spreadBookings(store, rows, calendar).map(({ at, moments }) => ({ at, tell: () => tellMoments(at, moments) })),
    ].sort((a, b) => (a.at < b.at ? -1 : a.at > b.at ? 1 : 0));
    const tellUntil = (at: string) => {
      while (happenings[0] && happenings[0].at <= at) happenings.shift()?.tell();
    };

    const from = isWhole ? '' : recentSince;
    const span = { from, to: end, endsFrom: recentSince, teamBy: calendar.at(-DAYS, 9 * 60 + 30) };
    walkMoments(store, span, (at, moments) => {
      tellUntil(at);
      tellMoments(at, moments);
    });
    tellUntil(end);
    const last = sqlite.prepare<[], number>('select coalesce(max(id), 0) from audit_log').pluck().get() ?? 0;
    sqlite.prepare('update demo_recorded set id = id + @last, first_id = first_id + @last').run({ last });
    sqlite.exec('insert into audit_log select * from demo_recorded order by id; drop table demo_recorded');
  });
};
