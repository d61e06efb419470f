import type { PermissionChecker } from '@quorvelane/domain/permissions';
import {
  judgeInviteCustomization,
  judgeSavedInviteGrants,
  mayGrantInviteRoles,
  type PermissionFormValues,
} from '@quorvelane/domain/teamPolicies';
import type { InviteErrorKey } from './inviteErrorCopy';

/** What an invitation's form knows when the server forbids a change. */
export type EditRefusalContext = {
  organizationId: string;
  actorUserId?: string;
  checker?: PermissionChecker;
  roles: readonly string[];
  savedFormValues: PermissionFormValues | null;
  /** Absent if the permissions weren't changed. */
  sentFormValues?: PermissionFormValues;
  /** Whether an e-mail address or a phone number was added. */
  addedContact: boolean;
};

export type EditRefusalKey = Extract<InviteErrorKey, `edit${string}`>;

/** Finds out why the server forbade a change, by the same rules: its answer has no reason. */
export const explainEditRefusal = ({
  organizationId,
  actorUserId,
  checker,
  roles,
  savedFormValues,
  sentFormValues,
  addedContact,
}: EditRefusalContext): Exclude<EditRefusalKey, 'editFailed'> => {
  if (!checker || !actorUserId) return 'editForbidden';
  if (!checker.can({ on: 'team_members', action: 'add' })) return 'editNoInviteAccess';
  const context = { organizationId, actorUserId, checker, roles };
  if (!mayGrantInviteRoles(context)) return 'editRoleBeyond';
  if (sentFormValues) {
    const judgement = judgeInviteCustomization({ ...context, formValues: sentFormValues });
    if (judgement.ok) return 'editForbidden';
    return judgement.kind === 'mode' ? 'editNoCustomize' : 'editPermissionsBeyond';
  }
  if (addedContact && !judgeSavedInviteGrants({ ...context, formValues: savedFormValues }).ok) return 'editSavedBeyond';
  return 'editForbidden';
};
