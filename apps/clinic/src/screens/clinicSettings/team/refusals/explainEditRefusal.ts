import type { PermissionChecker } from '@quorvelane/domain/permissions';
import {
  judgeInviteCustomization,
  judgeSavedInviteGrants,
  mayGrantInviteRoles,
  type PermissionFormValues,
} from '@quorvelane/domain/teamPolicies';
import type { InviteErrorKey } from './inviteErrorCopy';

/** What the form of an invitation knows when the server forbids its change. */
export type EditRefusalContext = {
  organizationId: string;
  actorUserId?: string;
  checker?: PermissionChecker;
  roles: readonly string[];
  savedFormValues: PermissionFormValues | null;
  /** Missing when the change left the permissions alone. */
  sentFormValues?: PermissionFormValues;
  /** An e-mail address or a phone number was added. */
  addedContact: boolean;
};

export type EditRefusalKey = Extract<InviteErrorKey, `edit${string}`>;

/** The server only says no; the same rules tell here why. */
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
