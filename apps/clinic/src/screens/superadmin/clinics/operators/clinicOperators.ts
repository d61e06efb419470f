/*
 * Holds the query and the mutations for clinic assignments, along with the texts that the rows and
 * forms show for operators and errors. A change goes through `useChange`, which also invalidates
 * the cached assignments and the clinic directory, so that what `useClinicOperators` shows is
 * fetched again.
 */
import { PLATFORM_ROLE_LABELS } from '@quorvelane/domain/permissions/platform/platformTexts';
import type { ClinicOperator } from '@quorvelane/superadmin-db/answers';
import type { clinicAssignmentSchema } from '@quorvelane/superadmin-db/clinicAssignments';
import { useQuery } from '@tanstack/react-query';
import type { z } from 'zod';
import { errorMessage } from '#/components/forms/errorMessage';
import { trpc } from '#/library/api/trpc';
import { queryClient } from '#/library/signedIn/queryClient';
import { useConsoleChange } from '#/screens/superadmin/frame/useConsoleChange';
import { CLINIC_DIRECTORY_QUERY_KEY } from '../clinicDirectory';

/**
 * The common start of the keys for all clinics. `useClinicOperators` appends the organization's
 * id, and invalidating this prefix reaches each of those entries.
 */
export const CLINIC_ASSIGNMENTS_QUERY_KEY = ['platform', 'clinicAssignments'] as const;

const { clinicAssignments } = trpc.platform;
type Assignment = z.output<typeof clinicAssignmentSchema>;

/** The operators who are assigned to a clinic, and those who could be. */
export const useClinicOperators = (organizationId: string, enabled: boolean) =>
  useQuery({
    queryKey: [...CLINIC_ASSIGNMENTS_QUERY_KEY, organizationId],
    queryFn: () => clinicAssignments.forClinic.query({ organizationId }),
    enabled,
    // Without this, the operators of the previous clinic would show while these are loading.
    placeholderData: undefined,
  });

/**
 * Gives both mutations the same invalidation, so neither can leave the lists stale on its own.
 */
const useChange = (change: (assignment: Assignment) => Promise<void>) =>
  useConsoleChange(change, () => {
    for (const queryKey of [CLINIC_ASSIGNMENTS_QUERY_KEY, CLINIC_DIRECTORY_QUERY_KEY]) {
      // `void` marks that the refetch isn't waited for.
      void queryClient.invalidateQueries({ queryKey });
    }
  });
export const useAssignClinic = () => useChange((assignment) => clinicAssignments.assign.mutate(assignment));
export const useUnassignClinic = () => useChange((assignment) => clinicAssignments.unassign.mutate(assignment));

/**
 * `||` lets an empty name fall through to the e-mail address, which `??` would not do.
 */
export const operatorName = ({ name, email }: ClinicOperator): string => name || email || 'بلا اسم';
/**
 * A role without a label is shown as its code. No roles give an empty string, which the option
 * labels leave out.
 */
export const operatorRoles = ({ roles }: ClinicOperator): string =>
  roles.map((role) => PLATFORM_ROLE_LABELS[role] ?? role).join('، ');

/**
 * The keys must equal the whole message of the error; a code inside a longer text isn't found.
 */
const REFUSALS: Readonly<Record<string, string>> = {
  operator_not_platform_admin: 'هذا الحساب ليس من مشرفي المنصّة.',
  assignment_not_found: 'لم يعد هذا المشرف مكلّفًا بالعيادة.',
};

/** Explains why an assignment could not be changed. Some of the server's refusals are codes. */
export const assignmentErrorAr = (error: unknown, fallback: string): string => {
  const message = error instanceof Error ? error.message : String(error);
  // Tested before the codes, and anywhere in the message, with case counting.
  // "assignment_not_found" doesn't contain it and so gets its own text from `REFUSALS`; other
  // messages are left to `errorMessage`, which receives the error itself.
  if (message.includes('not allowed')) return 'ليس لديك صلاحية لتنفيذ هذا الإجراء.';
  return REFUSALS[message] ?? errorMessage(error, fallback);
};
