import { perStore } from '../store/perStore.ts';

export type ConsentRecord = {
  /** Names a device, made by it; nobody learns from it who uses the device. */
  subjectId: string;
  domain: string;
  preferences: Record<string, boolean>;
  /** In milliseconds since 1970. */
  givenAt: number;
};

const KEPT_RECORDS = 10_000;

/** The last answer of each device to whether its use may be measured. */
export const consentRecordsOf = perStore(({ sqlite, transaction }) => {
  // Requests may arrive out of order: an older answer must not replace a newer one.
  const save = sqlite.prepare(`
    insert into consent_records values (?, ?, ?, ?)
    on conflict (subject_id) do update set
      domain = excluded.domain, preferences = excluded.preferences, given_at = excluded.given_at
    where excluded.given_at >= given_at
  `);
  const forget = sqlite.prepare(
    'delete from consent_records where rowid <= (select max(rowid) from consent_records) - ?',
  );
  const select = sqlite.prepare<[string], { domain: string; preferences: string; given_at: number }>(
    'select domain, preferences, given_at from consent_records where subject_id = ?',
  );

  return {
    save: ({ subjectId, domain, preferences, givenAt }: ConsentRecord) =>
      transaction(() => {
        save.run(subjectId, domain, JSON.stringify(preferences), givenAt);
        forget.run(KEPT_RECORDS);
      }),
    find: (subjectId: string): ConsentRecord | undefined => {
      const row = select.get(subjectId);
      return row && { subjectId, domain: row.domain, preferences: JSON.parse(row.preferences), givenAt: row.given_at };
    },
  };
});
