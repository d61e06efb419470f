import {
  type Ability,
  classifyTreatmentChild,
  treatmentBucket,
  treatmentFinancialsEditPermission,
  type WriteOperation,
} from '@quorvelane/domain/permissions';
import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useCallback, useMemo } from 'react';
import { skipToken, useLiveQuery, useSystemStatus } from '#/library/data/liveQueries';
import { isClinicComplete } from '#/library/data/trackCompleteRights';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { useCan, useCanAll } from '#/library/permissions/useCan';

type MemberId = string | null | undefined;

export const treatmentReadAbility = (isOwn: boolean): Ability =>
  isOwn ? { on: 'own_treatments', action: 'read' } : { on: 'non_own_treatments', action: 'read_basic' };

/** The ability to see a treatment's price and shares. */
export const treatmentFinancialsAbility = (isOwn: boolean): Ability =>
  isOwn ? { on: 'own_treatments', action: 'read' } : { on: 'non_own_treatments', action: 'read_extra' };

export const treatmentFinancialsEditAbility = (isOwn: boolean): Ability =>
  treatmentFinancialsEditPermission(isOwn ? 'own' : 'non_own');

export const LAB_WORK_ADD_ABILITY: Ability = { on: 'lab_work', action: 'add' };
export const LAB_WORK_EDIT_ABILITY: Ability = { on: 'lab_work', action: 'edit' };
export const LAB_WORK_DELETE_ABILITY: Ability = { on: 'lab_work', action: 'delete' };
const EDIT_PATIENTS: Ability = { on: 'patients', action: 'edit' };

const childAbility = (isOwn: boolean, op: WriteOperation, shape: 'entity' | 'field' = 'entity'): Ability =>
  classifyTreatmentChild({ op, bucket: isOwn ? 'own' : 'non_own', shape });

/** Abilities that are all needed. */
export type Abilities = readonly [Ability, ...Ability[]];

export const labWorkAbilities = (isOwn: boolean): Record<'add' | 'edit' | 'delete', Abilities> => ({
  add: [LAB_WORK_ADD_ABILITY, childAbility(isOwn, 'insert'), childAbility(isOwn, 'insert', 'field')],
  edit: [LAB_WORK_EDIT_ABILITY, childAbility(isOwn, 'update')],
  delete: [LAB_WORK_DELETE_ABILITY, childAbility(isOwn, 'delete')],
});

/** The abilities needed to write a treatment or its notes. */
export const treatmentWriteAbilities = (isOwn: boolean): Record<'add' | 'edit' | 'delete', Ability> => ({
  add: childAbility(isOwn, 'insert'),
  edit: childAbility(isOwn, 'update'),
  delete: childAbility(isOwn, 'delete'),
});

/** The abilities needed for a patient's document. `isOwn` is null if it belongs to no treatment. */
export const patientDocumentAbilities = (isOwn: boolean | null): Record<'upload' | 'rename' | 'delete', Abilities> => {
  const needed = (op: WriteOperation): Abilities => [
    EDIT_PATIENTS,
    ...(isOwn === null ? [] : [childAbility(isOwn, op)]),
  ];
  return { upload: needed('insert'), rename: needed('update'), delete: needed('delete') };
};

export const ADD_TREATMENTS: Ability = { on: 'treatments', action: 'add_any' };
export const ADD_TREATMENT_LABEL = 'إضافة معالجة';

/** Tells whether a treatment assigned to the given doctor is the user's own. */
export const useIsOwnDoctor = () => {
  const viewer = usePermissionChecker()?.memberId ?? '';
  return useCallback((doctorId: MemberId) => treatmentBucket(doctorId, viewer) === 'own', [viewer]);
};

const useTreatmentGate = (op: WriteOperation) => {
  const isOwn = useIsOwnDoctor();
  const own = useCan(childAbility(true, op)).ok;
  const others = useCan(childAbility(false, op)).ok;
  return useCallback((assignedMemberId: MemberId) => (isOwn(assignedMemberId) ? own : others), [isOwn, own, others]);
};

/** Tells whether the user may edit a treatment assigned to the given doctor. */
export const useCanEditTreatment = () => useTreatmentGate('update');
export const useCanDeleteTreatment = () => useTreatmentGate('delete');

/** Tells whether the user may edit the lab work of a treatment assigned to the given doctor. */
export const useCanEditLabWork = () => {
  const isOwn = useIsOwnDoctor();
  const own = useCanAll(labWorkAbilities(true).edit).ok;
  const others = useCanAll(labWorkAbilities(false).edit).ok;
  return useCallback((assignedMemberId: MemberId) => (isOwn(assignedMemberId) ? own : others), [isOwn, own, others]);
};

/**
 * Whether the user sees the prices of own treatments and of others'. When the permission for others' prices is new, it
 * applies only once their treatments have been synced again: until then, the device has them without prices, and they
 * would seem to cost nothing.
 */
export const useVisiblePrices = () => {
  const orgId = usePermissionChecker()?.orgId ?? '';
  const { completeRights } = useSystemStatus();
  const ability = treatmentFinancialsAbility(false);
  const own = useCan(treatmentFinancialsAbility(true)).ok;
  const others = useCan(ability).ok && isClinicComplete(completeRights, { orgId, list: () => [ability] });
  return useMemo(() => ({ own, others }), [own, others]);
};

export const useTreatmentFinancialsVisible = (assignedMemberId: MemberId): boolean => {
  const { own, others } = useVisiblePrices();
  return useIsOwnDoctor()(assignedMemberId) ? own : others;
};

/**
 * Tells whether the user may edit prices and shares. Pass both the stored doctor and the newly chosen one.
 *
 *     const keepFinancials = !canEditFinancials(doctorBefore, doctorNow);
 */
export const useCanEditTreatmentFinancials = () => {
  const isOwn = useIsOwnDoctor();
  const own = useCan(treatmentFinancialsEditAbility(true)).ok;
  const others = useCan(treatmentFinancialsEditAbility(false)).ok;
  return useCallback(
    (...memberIds: MemberId[]) => memberIds.every((id) => (isOwn(id) ? own : others)),
    [isOwn, own, others],
  );
};

const createBuildTreatmentDoctorQuery = (treatmentId: string) => (db: Kysely<ClinicDatabase>) =>
  db.selectFrom('treatments').select('assigned_organization_member_id').where('id', '=', treatmentId);

/** The membership that a treatment is assigned to; undefined until it has loaded. */
export const useTreatmentDoctor = (treatmentId: string | null | undefined): string | null | undefined => {
  const build = useMemo(() => (treatmentId ? createBuildTreatmentDoctorQuery(treatmentId) : skipToken), [treatmentId]);
  return useLiveQuery(build, 'treatment:doctor').data?.[0]?.assigned_organization_member_id;
};

/** False until the treatment's doctor has loaded. */
export const useIsOwnTreatment = (treatmentId: string | null | undefined): boolean =>
  useIsOwnDoctor()(useTreatmentDoctor(treatmentId));
