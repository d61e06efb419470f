import { treatmentBucket, treatmentFinancialsEditPermission } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { keyOf } from '../../rights/writeRights/rule.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';
import type { Draft } from './draft.ts';
import type { Uploader } from './uploader.ts';

type Shares = Pick<
  StoredRow<'treatments'>,
  'assigned_organization_member_profit_share' | 'assigned_organization_member_expense_share'
>;

/** The shares of the last treatment that a doctor had at some time. */
export const lastSharesOf = perStore(({ sqlite }) =>
  sqlite.prepare<[doctorId: string, at: string], Shares>(`
    select assigned_organization_member_profit_share, assigned_organization_member_expense_share from treatments
    where assigned_organization_member_id = ? and assigned_organization_member_profit_share is not null
      and created_at <= ?
    order by created_at desc limit 1
  `),
);

/**
 * Gives a new treatment the shares of its doctor's last one, where it was added by somebody who may not set them. Their
 * device may not even know them, and without a share all of the price would count as the doctor's.
 */
export const fillInShares = (store: Store, draft: Draft, uploader: Uploader): void => {
  for (const { table, id, before, after, change } of draft.drafted) {
    if (table !== 'treatments' || before || !after) continue;
    const treatment = after as StoredRow<'treatments'>;
    const doctorId = treatment.assigned_organization_member_id;
    if (!doctorId || treatment.assigned_organization_member_profit_share !== null) continue;
    const rights = uploader.rightsIn(clinicOf(draft.read, table, after) ?? '');
    if (!('may' in rights)) continue;
    if (rights.may(keyOf(treatmentFinancialsEditPermission(treatmentBucket(doctorId, rights.memberId))))) continue;
    const shares = lastSharesOf(store).get(doctorId, uploader.arrivedAt);
    if (shares) draft.put(table, id, { ...after, ...shares }, change);
  }
};
