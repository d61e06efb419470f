/*
 * Adapts `useSaveAccount` to clinic assignments by fixing the permission, the refusal text and the
 * explanation of errors, so that each form passes only its own texts and `onClose`.
 */
import { useSaveAccount } from '#/screens/superadmin/users/edit/useSaveAccount';
import { assignmentErrorAr } from './clinicOperators';

export const ASSIGN = { on: 'organizations', action: 'assign' } as const;

/** Saves a change of a clinic's operators, after a second factor. */
export const useSaveAssignment = (texts: { reason: string; failure: string; logLine: string; onClose: () => void }) => {
  // `reason` belongs inside `stepUp`, while the rest is passed on at the top level.
  const { reason, ...rest } = texts;
  return useSaveAccount({
    ...rest,
    permission: ASSIGN,
    stepUp: { reason, refusal: 'لم يكتمل تأكيد الهوية، ولم يُنفَّذ الإجراء.' },
    explain: assignmentErrorAr,
  });
};
