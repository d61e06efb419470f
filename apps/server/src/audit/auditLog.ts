import { perStore } from '../store/perStore.ts';

export type AuditRecord = {
  id: string;
  organization_id: string;
  table_name: string;
  operation: 'INSERT' | 'UPDATE' | 'DELETE';
  created_at: string;
  client_change_id: number | null;
  user_organization_association_id: string | null;
  local_client_transaction_id: string | null;
  batch_id: string;
  performed_by_user_name: string | null;
  metadata: string;
};

/** The history of the clinics' data. It stays on the server: members read it page by page. */
export const auditLog = perStore(({ sqlite }) => {
  sqlite.exec(`
    create table if not exists audit_log (
      id text primary key,
      organization_id text not null,
      table_name text not null,
      operation text not null,
      created_at text not null,
      client_change_id integer,
      user_organization_association_id text,
      local_client_transaction_id text,
      batch_id text not null,
      performed_by_user_name text,
      metadata text not null
    ) strict;
    create index if not exists audit_log_timeline on audit_log (organization_id, created_at, id);
  `);
  const insert = sqlite.prepare<AuditRecord>(`
    insert into audit_log values (
      @id, @organization_id, @table_name, @operation, @created_at, @client_change_id,
      @user_organization_association_id, @local_client_transaction_id, @batch_id, @performed_by_user_name, @metadata
    )
  `);
  const remove = sqlite.prepare('delete from audit_log where organization_id = ?');
  return {
    add: (record: AuditRecord) => void insert.run(record),
    /** For a clinic that was deleted itself. */
    forget: (organizationId: string) => void remove.run(organizationId),
  };
});
