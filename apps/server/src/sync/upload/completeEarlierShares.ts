import { randomUUID } from 'node:crypto';
import type { AuditDiff } from '@quorvelane/domain/auditEntries';
import { TREATMENT_FINANCIAL_COLUMNS } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { rightsOf } from '../../rights/rightsOf.ts';
import type { Services } from '../../services.ts';
import { applyChanges, type RowChange } from '../applyChange.ts';
import { lastSharesOf, mayChooseShares } from './fillInShares.ts';

type Treatment = StoredRow<'treatments'> & { assigned_organization_member_id: string };
type Entry = { treatmentId: string; created_at: string; member: string | null; diff: string | null };

/** Who changes one of these sees the shares, and could correct them. */
const BESIDE_SHARES = new Set<string>(['assigned_organization_member_id', ...TREATMENT_FINANCIAL_COLUMNS]);

/**
 * Treatments whose doctor was chosen by somebody who may not set shares had none for a while, and all of their price
 * counted as the doctor's. They get the shares that the doctor had at that time, which the clinic's history tells
 * without a name. What was paid to the doctor stays, and their account says by how much it was too much. Those that
 * somebody may have left so on purpose are passed over. Runs once for each database, in a transaction.
 */
export const completeEarlierShares = (services: Pick<Services, 'store' | 'rows'>): void => {
  const { store, rows } = services;
  if (!store.replace('earlier_shares', 'complete')) return;
  const incomplete = new Map(
    store.sqlite
      .prepare<[], Treatment>(`
        select * from treatments where assigned_organization_member_id is not null
          and assigned_organization_member_profit_share is null and assigned_organization_member_expense_share is null
        order by created_at`)
      .all()
      .map((treatment) => [treatment.id, treatment]),
  );
  const [oldest] = incomplete.values();
  if (!oldest) return;

  /** Also true for people who have left: nobody knows what they were allowed. */
  const mayHaveMeant = ({ member: memberId, diff }: Entry, doctorId: string) => {
    const member = memberId && rows.read('user_organization_associations', memberId);
    const rights = member && rightsOf(rows, String(member.user_id), String(member.organization_id));
    return !rights || mayChooseShares(rights, doctorId, { isNew: !diff });
  };

  const entries = store.sqlite.prepare<[], Entry>(`
    select created_at, user_organization_association_id as member,
      metadata ->> '$.snapshot.id' as treatmentId, metadata -> '$.diff' as diff
    from audit_log where table_name = 'treatments' order by id desc`);
  const changes: RowChange[] = [];
  for (const entry of entries.iterate()) {
    // The history has no index by time, and may be long.
    if (entry.created_at < (oldest.created_at ?? '')) break;
    const treatment = incomplete.get(entry.treatmentId);
    const diff: AuditDiff | null = entry.diff && JSON.parse(entry.diff);
    if (!treatment || (diff && !Object.keys(diff).some((column) => BESIDE_SHARES.has(column)))) continue;
    const doctorId = treatment.assigned_organization_member_id;
    const isMeant = mayHaveMeant(entry, doctorId);
    const doctor = diff?.assigned_organization_member_id;
    const isFirstDoctor = !diff || (doctor && !doctor.before);
    if (isMeant || isFirstDoctor) incomplete.delete(entry.treatmentId);
    const chosenAt = diff ? entry.created_at : treatment.created_at;
    const shares = !isMeant && isFirstDoctor && lastSharesOf(store).get(doctorId, chosenAt ?? '');
    if (shares) changes.push({ table: 'treatments', id: entry.treatmentId, row: { ...treatment, ...shares } });
  }
  applyChanges(services, { userId: '', batchId: randomUUID() }, changes);
};
