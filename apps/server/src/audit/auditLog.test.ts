/*
 * Rebuilds the audit table in its older form inside a running server, fills it by hand, restarts
 * and checks what the timeline then tells. The steps share one store and build on each other: the
 * old rows must be in place before the restart, and new changes come only after it. Old entries
 * are readable only with the right to everything, while a new entry gets an audience of its own.
 * The owner and an admin with growing rights show the difference.
 */
import { randomUUID } from 'node:crypto';
import type { AuditMetadataV2 } from '@quorvelane/domain/auditEntries';
import { afterAll, expect, it } from 'vitest';
import { applyChange } from '../sync/applyChange.ts';
import { forgetSteps } from '../test/forgetSteps.ts';
import { startTestServer } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());

/** As the table was before its entries had numbers and audiences. */
const OLDER_TABLE = `
  drop table audit_log;
  drop table audit_audiences;
  create table audit_log (
    id text primary key, organization_id text not null, table_name text not null, operation text not null,
    created_at text not null, client_change_id integer, user_organization_association_id text,
    local_client_transaction_id text, batch_id text not null, performed_by_user_name text, metadata text not null
  ) strict;
  create index audit_log_timeline on audit_log (organization_id, created_at, id);
`;

it('keeps the whole history of an older server, in its order, for who may read everything', async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'], admin: ['admin'] });
  const { sqlite } = server.services.store;
  sqlite.exec(OLDER_TABLE);
  // Eight values fill the eleven columns; the three written as null are the client's change id,
  // its transaction id and the user's name.
  const add = sqlite.prepare('insert into audit_log values (?, ?, ?, ?, ?, null, ?, null, ?, null, ?)');
  const record = (batch: string, name: string, diff?: Record<string, object>) => {
    const metadata = JSON.stringify({ v: 2, snapshot: { id: name, name }, ...(diff && { diff }) });
    // Every entry gets the same time and a random id, so neither can tell the order. Only the
    // order of insertion is left to restore it from.
    const at = '2026-01-01T00:00:00.000Z';
    add.run(randomUUID(), organizationId, 'chairs', diff ? 'UPDATE' : 'INSERT', at, null, batch, metadata);
  };
  for (const name of ['أ', 'ب', 'ج']) record('first', name);
  // Nothing but `updated_at` differs here, so the entry is kept but never told: its name is absent
  // from all lists below.
  record('second', 'د', { updated_at: { before: null, after: 'now' } });
  record('second', 'هـ', { name: { before: 'د', after: 'هـ' } });
  // Unreadable metadata in a clinic of its own: it must not stop the restart, and it still counts
  // below.
  add.run(randomUUID(), randomUUID(), 'chairs', 'UPDATE', '2026', null, 'broken', '{broken');
  await forgetSteps(server);
  await server.restart();

  const history = async (member: typeof members.owner) => {
    const page = await member.api.audit.timeline.query({ organizationId, cursor: null, limit: 100 });
    return page.rows.map(({ metadata }) => (metadata as AuditMetadataV2).snapshot?.name);
  };
  // The newer write comes first, while the entries within a write stay in the order of recording.
  expect(await history(members.owner)).toEqual(['هـ', 'أ', 'ب', 'ج']);
  // Three entries of the first write, two of the second and the broken one make six, so nothing
  // was dropped, not even what nobody is shown.
  expect(server.services.store.sqlite.prepare('select count(*) from audit_log').pluck().get()).toBe(6);

  const actor = { userId: members.owner.userId, batchId: randomUUID() };
  const row = { organization_id: organizationId, name: 'جديد' };
  applyChange(server.services, actor, { table: 'chairs', id: randomUUID(), row });
  expect(await history(members.owner)).toEqual(['جديد', 'هـ', 'أ', 'ب', 'ج']);

  const override = (on: string, action: string, effect: string) => {
    const row = { organization_id: organizationId, user_id: members.admin.userId, on, action, effect };
    applyChange(server.services, null, { table: 'permission_overrides', id: randomUUID(), row });
  };
  override('audit_logs', 'read', 'allow');
  // The old entries have the audience `everything`, which this right alone does not satisfy; only
  // the chair added after the restart is told.
  expect(await history(members.admin)).toEqual(['جديد']);
  // The one thing that an admin can't read otherwise.
  override('org_backups', 'read', 'allow');
  expect(await history(members.admin)).toEqual(['جديد', 'هـ', 'أ', 'ب', 'ج']);
});
