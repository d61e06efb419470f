import {
  type InviteContext,
  judgeInviteCustomization,
  type PermissionFormValues,
} from '@quorvelane/domain/teamPolicies';
import { ApiError } from '../procedures/ApiError.ts';

/** Refuses permissions that the context's actor can't give to somebody with these roles. */
export const refuseBadPermissions = (context: InviteContext, formValues: PermissionFormValues | null): void => {
  const judgement = judgeInviteCustomization({ ...context, formValues });
  if (judgement.ok) return;
  const isBeyond = judgement.kind !== 'invalid' || judgement.errors.some((error) => !('dependent' in error));
  throw isBeyond ? new ApiError('FORBIDDEN') : new ApiError('BAD_REQUEST', { cause: judgement.errors });
};
