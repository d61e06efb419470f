/*
 * Tells members when a list shows only their own records. `WORK` pairs two abilities with a note
 * for each kind of record, the hook compares them, and the component shows the note or nothing.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { RightsNote } from '#/components/permissions/RightsNote';
import { useCan } from '#/library/permissions/useCan';

type Work = { own: Ability; others: Ability; note: string };

/**
 * For treatments and appointments, basic reading of others' records is enough to make the note
 * disappear.
 */
const WORK = {
  treatments: {
    own: { on: 'own_treatments', action: 'read' },
    others: { on: 'non_own_treatments', action: 'read_basic' },
    note: 'تظهر هنا معالجاتك وحدها',
  },
  appointments: {
    own: { on: 'own_appointments', action: 'read' },
    others: { on: 'non_own_appointments', action: 'read_basic' },
    note: 'تظهر هنا مواعيدك وحدها',
  },
  transactions: {
    own: { on: 'own_transactions', action: 'read' },
    others: { on: 'non_own_transactions', action: 'read' },
    note: 'تظهر هنا معاملات معالجاتك وحدها',
  },
  tasks: {
    own: { on: 'own_tasks', action: 'read' },
    others: { on: 'non_own_tasks', action: 'read' },
    note: 'تظهر هنا مهامك وحدها',
  },
} satisfies Record<string, Work>;

/** Whether the member may read only their own records of this kind, so that a list may lack records that exist. */
export const useReadsOnlyOwn = (work: keyof typeof WORK): boolean => {
  const readsOwn = useCan(WORK[work].own).ok;
  const readsOthers = useCan(WORK[work].others).ok;
  // A member who may read neither kind gets false, as the note would promise records of their own.
  return readsOwn && !readsOthers;
};

export const OnlyOwnNote = ({ work }: { work: keyof typeof WORK }) =>
  useReadsOnlyOwn(work) && <RightsNote text={WORK[work].note} testID="only-own" />;
