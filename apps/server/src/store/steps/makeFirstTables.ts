/*
 * Brings an empty or older SQLite database to one common set of tables. Columns that can simply be
 * added are added in place, with values worked out for the rows already there. The history and the
 * deposits changed too much for that: their old tables are renamed, the SQL file makes new ones,
 * and the rows are then copied over and the old tables dropped. The order matters, since what is
 * old can only be told before the SQL file has run.
 */
import { readFileSync } from 'node:fs';
import { HIDDEN_DIFF_FIELDS } from '@quorvelane/domain/auditEntries';
import type { Database } from 'better-sqlite3';
import { mailboxOf } from '../../signUps/mailboxOf.ts';

/**
 * Found beside this module, whatever the working directory, and read once at import.
 */
const FIRST_TABLES = readFileSync(new URL('firstTables.sql', import.meta.url), 'utf8');

/**
 * A sign-up made at 10:00 becomes due at 10:30. Those older than 28 days keep a null `due_at`.
 */
const completeSignUps = (sqlite: Database) => {
  sqlite.exec(`
    alter table sign_ups add column mailbox text;
    alter table sign_ups add column due_at text;
    update sign_ups set due_at = strftime('%Y-%m-%dT%H:%M:%fZ', created_at, '+30 minutes')
      where julianday(created_at) > julianday('now', '-28 days');
  `);
  // The mailbox is worked out in JavaScript, so each row needs its own update. `all()` fetches the
  // rows first, because better-sqlite3 runs no other statement while it iterates over a query.
  const complete = sqlite.prepare('update sign_ups set mailbox = ? where account_id = ?');
  const signUps = sqlite.prepare<[], { account_id: string; email: string | null }>('select * from sign_ups').all();
  for (const { account_id, email } of signUps) complete.run(mailboxOf(email), account_id);
};

/** Entries once had no number, and told nothing of who may read them. */
const moveHistory = (sqlite: Database) => {
  const hidden = [...HIDDEN_DIFF_FIELDS].map((column) => `'${column}'`).join(', ');
  // Each clinic gets two audiences. An entry falls under 'no_news' only if it is an update with
  // version 2 metadata whose diff names nothing but hidden fields; one other key makes it
  // 'everything'. `json_valid` is asked first, as broken JSON would make `->>` fail. The old rowid
  // becomes the number, and later entries of a batch point to its first: of 5, 6 and 7, the first
  // gets null, the others 5.
  sqlite.exec(`
    insert into audit_audiences (organization_id, before, after)
      select organization_id, audience, audience
      from (select distinct organization_id from older_audit_log)
      cross join (select 'everything' as audience union all select 'no_news');
    insert into audit_log
      select
        entry.rowid, entry.organization_id, audit_audiences.id,
        nullif(min(entry.rowid) over (partition by entry.organization_id, batch_id), entry.rowid),
        table_name, operation, created_at, client_change_id, user_organization_association_id,
        local_client_transaction_id, batch_id, performed_by_user_name, metadata
      from older_audit_log entry join audit_audiences
        on audit_audiences.organization_id = entry.organization_id and after = iif(
          operation = 'UPDATE' and iif(
            json_valid(metadata),
            metadata ->> '$.v' is 2
              and not exists (select 1 from json_each(metadata, '$.diff') where key not in (${hidden})),
            false
          ),
          'no_news', 'everything'
        )
      order by entry.rowid;
    drop table older_audit_log;
  `);
};

/** Deposits once had no clinics. Each credit's is known from its row, or from the history if that was deleted. */
const moveDeposits = (sqlite: Database) =>
  sqlite.exec(`
    insert or ignore into credit_deposits
      select organization_id, id, older_credit_deposits.amount
      from older_credit_deposits join transactions using (id) where organization_id is not null;
    insert or ignore into credit_deposits
      select organization_id, older_credit_deposits.id, amount
      from audit_log join older_credit_deposits on older_credit_deposits.id = metadata ->> '$.snapshot.id'
      where table_name = 'transactions';
    drop table older_credit_deposits;
  `);

/**
 * Makes the tables with which the steps begin. A folder may be older than the steps: then it has some of these tables,
 * perhaps without their latest columns. All later steps know what they find, and need not look as this one does.
 */
export const makeFirstTables = (sqlite: Database): void => {
  // False for a table that does not exist, as `table_info` then returns no columns: a new database
  // skips all the changes below.
  const lacks = (table: string, column: string) => {
    const columns = sqlite.pragma(`table_info(${table})`) as { name: string }[];
    return columns.length > 0 && !columns.some(({ name }) => name === column);
  };

  if (lacks('sessions', 'seen_at')) sqlite.exec('alter table sessions add column seen_at integer');
  if (lacks('sessions', 'opened_by')) sqlite.exec('alter table sessions add column opened_by text');
  if (lacks('vouched_contacts', 'is_proven')) {
    sqlite.exec('alter table vouched_contacts add column is_proven integer not null default 0');
  }
  if (lacks('sign_ups', 'decision')) sqlite.exec('alter table sign_ups add column decision text');
  if (lacks('sign_ups', 'due_at')) completeSignUps(sqlite);
  // SQLite adds a `not null` column only with a default, so the empty text stands in until the
  // update sets the present time.
  if (lacks('backup_settings', 'saved_at')) {
    sqlite.exec(`
      alter table backup_settings add column saved_at text not null default '';
      update backup_settings set saved_at = strftime('%Y-%m-%dT%H:%M:%fZ');
    `);
  }
  if (lacks('outbox', 'is_for_patient')) {
    sqlite.exec(`
      alter table outbox add column footer text;
      alter table outbox add column is_for_patient integer not null default 0;
    `);
  }
  // `sum` over no operations is null, which the column refuses; hence the `coalesce` for empty
  // buckets.
  if (lacks('sync_buckets', 'bytes')) {
    sqlite.exec(`
      alter table sync_buckets add column bytes integer not null default 0;
      update sync_buckets set bytes =
        (select coalesce(sum(octet_length(data)), 0) from sync_operations where bucket_id = sync_buckets.id);
    `);
  }

  // Both are asked before the renaming: afterwards the new tables have these columns, and the old
  // rows would never be moved.
  const hasOlderHistory = lacks('audit_log', 'audience_id');
  const hasOlderDeposits = lacks('credit_deposits', 'organization_id');
  if (hasOlderHistory) sqlite.exec('alter table audit_log rename to older_audit_log');
  if (hasOlderDeposits) sqlite.exec('alter table credit_deposits rename to older_credit_deposits');
  sqlite.exec(FIRST_TABLES);
  if (hasOlderHistory) moveHistory(sqlite);
  // Must follow `moveHistory`, as it looks up deleted transactions in the new `audit_log`.
  if (hasOlderDeposits) moveDeposits(sqlite);
};
