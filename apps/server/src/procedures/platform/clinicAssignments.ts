/*
 * Shows which operators are assigned to a clinic and lets a permitted caller add or remove them.
 * Reading joins the assignment ids with the current operators, so names and roles come from the
 * operators and not from the assignment. Both changes run in a transaction that alters the
 * assignment first and notes it in the platform history only if something changed.
 */
import type { ClinicAssignments, ClinicOperator, PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import { clinicAssignmentSchema } from '@quorvelane/superadmin-db/clinicAssignments';
import { z } from 'zod';
import { clinicAssignmentsOf } from '../../operators/clinicAssignments.ts';
import { findOperators } from '../../operators/findOperators.ts';
import { isBanned } from '../../operators/isBanned.ts';
import { operatorRightsOf, platformGrantsOf } from '../../operators/platformGrants.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

/**
 * Joins whichever names are present, so a first name alone gives just that name, and neither gives
 * null instead of an empty string.
 */
const describe = ({ userId, firstName, lastName, email, roles }: PlatformAdmin): ClinicOperator => ({
  userId,
  name: [firstName, lastName].filter(Boolean).join(' ') || null,
  email,
  roles,
});

/** Who looks after a clinic, besides whoever opened it and those who see all. */
export const clinicAssignmentsRouter = router({
  forClinic: operator('clinicAssignments.forClinic')
    .input(z.object({ organizationId: z.uuid() }))
    .query(({ ctx: { services, operator: caller }, input: { organizationId } }): ClinicAssignments => {
      const { rows, store } = services;
      const operators = findOperators(store);
      const assignedIds = clinicAssignmentsOf(store).operatorsOf(organizationId);
      // Decides only whether candidates are offered. A caller who may read but not assign still
      // gets the assigned operators, with an empty `available`.
      const mayAssign = caller.checker.can({ on: 'organizations', action: 'assign' });
      const available = operators.filter(({ userId }) => !assignedIds.includes(userId) && !isBanned(rows, userId));
      // Operators who see all clinics anyway come last: the form has the first one selected.
      const seesAll = ({ userId }: PlatformAdmin) =>
        Number(operatorRightsOf(store, userId)?.can({ on: 'organizations', action: 'read_all' }) ?? false);
      // Going through assignedIds keeps their order, and flatMap drops an id that no longer
      // belongs to an operator. The sort compares 0 with 1, so those who do not see all clinics
      // come first.
      return {
        assigned: assignedIds.flatMap((id) => operators.filter(({ userId }) => userId === id)).map(describe),
        available: mayAssign ? available.sort((one, other) => seesAll(one) - seesAll(other)).map(describe) : [],
      };
    }),

  assign: operator('clinicAssignments.assign')
    .input(clinicAssignmentSchema)
    .mutation(({ ctx: { services, operator: caller }, input: { organizationId, operatorId, reason } }): void =>
      services.store.transaction(() => {
        const { rows, store } = services;
        if (!rows.read('organizations', organizationId)) {
          throw new ApiError('NOT_FOUND', {}, 'لم تعد هذه العيادة موجودة.');
        }
        // Checked inside the transaction, together with the clinic, so an assignment is not added
        // for someone who holds no platform grants.
        if (!platformGrantsOf(store).isOperator(operatorId)) {
          throw new ApiError('BAD_REQUEST', {}, 'operator_not_platform_admin');
        }
        const assignment = { organization_id: organizationId, operator_id: operatorId, reason };
        // When add reports that nothing was added, the call ends quietly and without a history
        // entry, so assigning the same operator twice does no harm and the first reason stands.
        if (!clinicAssignmentsOf(store).add({ ...assignment, assigned_by: caller.userId })) return;
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'clinicAssignments.assign',
          target: organizationId,
          reason,
          details: { operatorId },
        });
      }),
    ),

  unassign: operator('clinicAssignments.unassign')
    .input(clinicAssignmentSchema)
    .mutation(({ ctx: { services, operator: caller }, input: { organizationId, operatorId, reason } }): void =>
      services.store.transaction(() => {
        const { store } = services;
        // Unlike a repeated assign, removing an assignment that is not there is an error, thrown
        // before anything is noted.
        if (!clinicAssignmentsOf(store).remove(organizationId, operatorId)) {
          throw new ApiError('NOT_FOUND', {}, 'assignment_not_found');
        }
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'clinicAssignments.unassign',
          target: organizationId,
          reason,
          details: { operatorId },
        });
      }),
    ),
});
