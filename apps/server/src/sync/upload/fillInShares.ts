import { treatmentBucket, treatmentFinancialsEditPermission } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import type { MemberRights } from '../../rights/rightsOf.ts';
import { keyOf } from '../../rights/writeRights/rule.ts';
import type { AnyRow } from '../../store/anyRow.ts';
import { clinicOf } from '../../store/clinicOf.ts';
import { perStore } from '../../store/perStore.ts';
import type { Store } from '../../store/store.ts';
import type { Draft, DraftedRow } from './draft.ts';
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

/** Whether somebody could set the shares as they chose a treatment's first doctor. */
export const mayChooseShares = (
  { may, memberId }: MemberRights,
  doctorId: string,
  { isNew }: { isNew: boolean },
): boolean =>
  // Until then a treatment was nobody's own.
  (isNew ? [doctorId] : [null, doctorId]).every((id) =>
    may(keyOf(treatmentFinancialsEditPermission(treatmentBucket(id, memberId)))),
  );

/**
 * Gives a treatment's first doctor the shares of their last one, where they were chosen by somebody who may not set
 * shares. Their device may not even know them, and without a share all of the price would count as the doctor's.
 * `judged`: the row as it may be written, since its sender lacks the right for this change.
 */
export const fillInShares = (
  store: Store,
  draft: Draft,
  uploader: Uploader,
  { table, before }: DraftedRow,
  judged: AnyRow | undefined,
): AnyRow | undefined => {
  if (table !== 'treatments' || !judged || before?.assigned_organization_member_id) return judged;
  const treatment = judged as StoredRow<'treatments'>;
  const doctorId = treatment.assigned_organization_member_id;
  if (!doctorId || treatment.assigned_organization_member_profit_share !== null) return judged;
  const rights = uploader.rightsIn(clinicOf(draft.read, table, judged) ?? '');
  if (!('may' in rights)) return judged;
  if (mayChooseShares(rights, doctorId, { isNew: !before })) return judged;
  return { ...judged, ...lastSharesOf(store).get(doctorId, uploader.arrivedAt) };
};
