import type { Enum } from '@quorvelane/domain/enums';
import { perStore } from '../store/perStore.ts';
import type { EntryAudience } from './entryAudience.ts';

export type AuditRecord = {
  /** Counts up in the order of recording. */
  id: number;
  organization_id: string;
  audience_id: number;
  /** The first entry that the clinic has of the same write; null for that one itself. */
  first_id: number | null;
  table_name: string;
  operation: Enum<'audit_log_operation'>;
  created_at: string;
  client_change_id: number | null;
  user_organization_association_id: string | null;
  local_client_transaction_id: string | null;
  batch_id: string;
  performed_by_user_name: string | null;
  metadata: string;
};

export type NewAuditRecord = Omit<AuditRecord, 'id' | 'audience_id' | 'first_id'> & { audience: EntryAudience };

const FORGOTTEN_AT_ONCE = 100;

/**
 * The history of the clinics' data. It stays on the server: members read it page by page.
 *
 * A write is known by its first entry. Other writes may lie between its entries, since imports are recorded in parts.
 *
 * An index leads from an audience to its writes and their entries. So a member who may read hardly anything of a long
 * history gets that as fast as the owner gets everything.
 */
export const auditLog = perStore(({ sqlite }) => {
  const findAudience = sqlite
    .prepare<[string, string, string], number>(
      'select id from audit_audiences where organization_id = ? and before = ? and after = ?',
    )
    .pluck();
  const addAudience = sqlite.prepare('insert into audit_audiences (organization_id, before, after) values (?, ?, ?)');
  const insert = sqlite.prepare(`
    insert into audit_log values (
      null, @organization_id, @audience_id, @first_id, @table_name, @operation, @created_at, @client_change_id,
      @user_organization_association_id, @local_client_transaction_id, @batch_id, @performed_by_user_name, @metadata
    )
  `);
  const findFirst = sqlite
    .prepare<[string, string], number>(
      'select id from audit_log where batch_id = ? and first_id is null and organization_id = ?',
    )
    .pluck();
  const findWrite = sqlite.prepare<[string]>('select 1 from audit_log where batch_id = ? and first_id is null');
  const removeSome = sqlite.prepare(
    `delete from audit_log where id in (
       select id from audit_log
       where audience_id in (select id from audit_audiences where organization_id = ?) limit ${FORGOTTEN_AT_ONCE}
     )`,
  );
  const removeAudiences = sqlite.prepare('delete from audit_audiences where organization_id = ?');

  const selectAudiences = sqlite.prepare<[number, string], EntryAudience & { id: number; newest: number | null }>(`
    select
      id, before, after,
      (select max(coalesce(first_id, entry.id)) from audit_log entry
       where audience_id = audit_audiences.id and coalesce(first_id, entry.id) <= ?) as newest
    from audit_audiences where organization_id = ?
  `);
  const selectFirst = sqlite
    .prepare<[number], number>('select coalesce(first_id, id) from audit_log where id = ?')
    .pluck();
  const select = sqlite.prepare<[number], AuditRecord & EntryAudience>(
    'select audit_log.*, before, after from audit_log join audit_audiences on audit_audiences.id = audience_id where audit_log.id = ?',
  );
  const selectBefore = sqlite
    .prepare<[number, number], number | null>(
      'select max(coalesce(first_id, id)) from audit_log where audience_id = ? and coalesce(first_id, id) < ?',
    )
    .pluck();
  const selectIds = sqlite
    .prepare<[number, number, number], number>(
      'select id from audit_log where audience_id = ? and coalesce(first_id, id) = ? order by id limit ?',
    )
    .pluck();
  const selectLast = sqlite
    .prepare<[number, number], number | null>(
      'select max(id) from audit_log where audience_id = ? and coalesce(first_id, id) = ?',
    )
    .pluck();
  const countIds = sqlite
    .prepare<[number, number], number>(
      'select count(*) from audit_log where audience_id = ? and coalesce(first_id, id) = ?',
    )
    .pluck();

  return {
    /** Adds the entries of one write. Its caches last no longer than that, since the transaction may be rolled back. */
    beginWrite: () => {
      const audienceIds = new Map<string, number>();
      const audienceIdOf = (organizationId: string, { before, after }: EntryAudience) => {
        const key = [organizationId, before, after].join();
        const id =
          audienceIds.get(key) ??
          findAudience.get(organizationId, before, after) ??
          Number(addAudience.run(organizationId, before, after).lastInsertRowid);
        audienceIds.set(key, id);
        return id;
      };
      const firstIds = new Map<string, number>();
      return {
        add: ({ audience, ...record }: NewAuditRecord) => {
          const { organization_id: clinic, batch_id } = record;
          const first_id = firstIds.get(clinic) ?? findFirst.get(batch_id, clinic) ?? null;
          const { lastInsertRowid } = insert.run({ ...record, first_id, audience_id: audienceIdOf(clinic, audience) });
          firstIds.set(clinic, first_id ?? Number(lastInsertRowid));
        },
      };
    },
    /** Whether anything was recorded of the write. */
    has: (batchId: string): boolean => findWrite.get(batchId) !== undefined,
    /** Deletes a little of a deleted clinic's history; false when nothing was left. */
    forgetSome: (organizationId: string): boolean => {
      if (removeSome.run(organizationId).changes > 0) return true;
      removeAudiences.run(organizationId);
      return false;
    },

    /** Runs hundreds of queries in one read transaction: outside of one, each query would begin its own. */
    reading: <T>(work: () => T): T => sqlite.transaction(work)(),
    /** The clinic's audiences, each with its newest write that is not newer than this one. */
    audiencesOf: (organizationId: string, upTo: number) => selectAudiences.all(upTo, organizationId),
    read: (id: number) => select.get(id),
    /** The first entry that the clinic has of the same write. */
    firstOf: (id: number) => selectFirst.get(id) ?? id,
    /** The newest write before this one. */
    writeBefore: (audienceId: number, write: number) => selectBefore.get(audienceId, write) ?? 0,
    idsOf: (audienceId: number, write: number, limit: number) => selectIds.all(audienceId, write, limit),
    lastOf: (audienceId: number, write: number) => selectLast.get(audienceId, write) ?? 0,
    countOf: (audienceId: number, write: number) => countIds.get(audienceId, write) ?? 0,
  };
});
