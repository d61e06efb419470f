/*
 * Exercises the rules by which one member of a clinic changes another: giving roles, editing
 * permissions and inviting. The helpers resolve permissions from roles and overrides, wrap the
 * actor's in a checker and combine that with a target. The organization 'o' must be the same in
 * memberships, overrides and checker, and the user ids 'actor' and 'target' keep the two people
 * apart unless a test makes them one.
 */
import { describe, expect, it } from 'vitest';
import { PermissionChecker, type PermissionOverrideRow, permissionOf, resolvePermissions } from '../permissions.ts';
import {
  canActorGrantRolesAsInvite,
  describePolicy,
  describeRoleChangePolicy,
  fillOmittedWithRoleDefaults,
  inviteEditScope,
  judgeInviteCustomization,
  judgeSavedInviteGrants,
  lintDiff,
  mayGrantInviteRoles,
  type PermissionFormValues,
  type RoleChangeReason,
  validateDiff,
  validateRoleChange,
} from '../teamPolicies.ts';

/**
 * The key, such as 'insights.view', is split by permissionOf into the fields that a stored row
 * has.
 */
const override = (key: string, effect: 'allow' | 'deny'): PermissionOverrideRow => ({
  organization_id: 'o',
  ...permissionOf(key),
  effect,
});
/**
 * The session has the level aal2, so the cases turn on roles and overrides rather than on a
 * missing second factor.
 */
const resolve = (roles: string[], overrides: PermissionOverrideRow[] = []) =>
  resolvePermissions({
    memberships: [{ organization_id: 'o', user_organization_association_id: 'm', roles }],
    overrides,
    mfaState: { enabled: false, aal: 'aal2' },
  });
/** What an owner may entrust an admin with, beside all that the role brings. */
const TRUST = ['team_member_permissions.write', 'audit_logs.read', 'org_backups.read'];
/**
 * Builds an actor from roles and a list of denied keys. Admins also get the keys in TRUST; other
 * roles don't.
 */
const actor = (roles: string[], ...denied: string[]) => {
  const trusted = roles.includes('admin') ? TRUST.map((key) => override(key, 'allow')) : [];
  // A key can be both trusted and denied, as audit_logs.read is for one actor below. Both rows are
  // then present and the denial must win.
  const overrides = [...trusted, ...denied.map((key) => override(key, 'deny'))];
  return { userId: 'actor', checker: PermissionChecker.fromCache(resolve(roles, overrides), 'actor', 'o') };
};

/**
 * Describes a change to a target whose present roles are given here; the roles to be set are
 * passed separately. The target's own overrides matter too, since they can take away what a new
 * role would bring.
 */
const changing = (by: ReturnType<typeof actor>, roles: string[], currentOverrides: PermissionOverrideRow[] = []) => ({
  organizationId: 'o',
  target: { roles, userId: 'target', userOrganizationAssociationId: 'm', currentOverrides },
  actor: by,
});

describe('giving a member other roles', () => {
  const admin = actor(['admin']);
  const limited = actor(['admin'], 'insights.view');
  // Each row has a name, the change, the new roles and the reason for refusal, where null means
  // that it is allowed. The limited actor lacks insights.view and so can't make an admin, unless
  // that permission is already denied to the target. For a new owner that denial doesn't help,
  // because an owner has everything regardless of overrides.
  it.each<[string, ReturnType<typeof changing>, string[], RoleChangeReason | null]>([
    ['an assistant becomes an admin', changing(admin, ['assistant']), ['admin'], null],
    ['an owner stays one', changing(admin, ['owner']), ['doctor', 'owner'], 'CANNOT_DEMOTE_EXISTING_OWNER'],
    ['a doctor stays one', changing(admin, ['doctor']), ['admin'], 'DOCTOR_ROLE_REQUIRED'],
    ['a doctor assists nobody', changing(admin, ['doctor']), ['doctor', 'assistant'], 'DOCTOR_CANNOT_BE_ASSISTANT'],
    ['an assistant is no doctor', changing(admin, ['assistant']), ['doctor'], 'ASSISTANT_CANNOT_BE_DOCTOR'],
    ['a member without any role', changing(admin, ['admin']), [], 'WRITER_LACKS_TARGET_PERMISSIONS'],
    ['by a doctor', changing(actor(['doctor']), ['assistant']), ['admin'], 'TEAM_MEMBERS_READ_REQUIRED'],
    ['more than the actor has', changing(limited, ['assistant']), ['admin'], 'WRITER_LACKS_TARGET_PERMISSIONS'],
    [
      'more than the actor has, but for what is denied',
      changing(limited, ['assistant'], [override('insights.view', 'deny')]),
      ['admin'],
      null,
    ],
    [
      'an owner, to whom nothing is denied',
      changing(limited, ['assistant'], [override('insights.view', 'deny')]),
      ['owner'],
      'WRITER_LACKS_TARGET_PERMISSIONS',
    ],
  ])('%s', (_, context, roles, reason) => {
    expect(validateRoleChange(context, roles)).toBe(reason);
  });

  it('offers a doctor more roles, and an assistant others', () => {
    // Each set offered keeps doctor, in line with DOCTOR_ROLE_REQUIRED above, and none pairs it
    // with assistant.
    const doctor = describeRoleChangePolicy(changing(actor(['owner']), ['doctor']));
    expect(doctor.assignableRoleSets).toEqual(
      [['doctor'], ['doctor', 'owner'], ['doctor', 'admin']].map((roles) => ({ roles, enabled: true, reason: null })),
    );
    // A doctor's roles can be combined, hence multi. An assistant's exclude each other, hence
    // single below.
    expect(doctor.roleAvailability[0]).toMatchObject({ role: 'doctor', required: true, groupMode: 'multi' });
    const assistant = describeRoleChangePolicy(changing(limited, ['assistant']));
    expect(assistant).toMatchObject({ canPromoteToOwner: false, canChangeOtherRoles: true, canRemoveOwner: false });
    // A role that doesn't apply is unavailable with a null reason, which differs from a refusal
    // that names one.
    expect(assistant.roleAvailability[0]).toMatchObject({ available: false, reason: null, groupMode: 'single' });
  });

  it('refuses to change oneself before anything else', () => {
    const own = changing(admin, ['owner']);
    // Changed after the context is built, because the helper sets 'target' as the id. The target
    // is also an owner, so other reasons for refusal would apply if this one didn't come first.
    own.target.userId = 'actor';
    const { reasons, assignableRoleSets } = describeRoleChangePolicy(own);
    // The set collapses equal reasons, so it matches just when each role and each set of roles
    // gives this one. A single null or other reason would add a second element.
    expect(new Set([...Object.values(reasons.perRole), ...assignableRoleSets.map(({ reason }) => reason)])).toEqual(
      new Set(['CANNOT_EDIT_OWN_ROLES']),
    );
  });
});

describe("editing a member's permissions", () => {
  // The target's present grants are resolved from the roles without overrides, so the slots start
  // from what the roles give.
  const policyFor = (by: ReturnType<typeof actor>, roles: string[], userId = 'target') =>
    describePolicy({ target: { roles, userId }, actor: by, currentResolvedGrants: resolve(roles).byOrg.o ?? {} });
  // This actor lacks audit_logs.read, which an assistant doesn't have either, and
  // own_tasks.delete, which an assistant does have. The next test depends on that difference.
  const policy = policyFor(actor(['admin'], 'audit_logs.read', 'own_tasks.delete'), ['assistant']);

  it('lets nobody grant what they do not hold', () => {
    expect(policy.mode).toEqual({ kind: 'editable' });
    expect(policy.slots.audit_logs?.read).toEqual({ kind: 'locked_off', reason: 'DELEGATION_LIMIT_NOT_HELD' });
    // The actor doesn't hold this, yet it can be switched because the assistant already has it.
    // The limit applies to handing out something new.
    expect(policy.slots.own_tasks?.delete).toEqual({ kind: 'toggleable', initial: true });
    // The reason that names the owner is expected here, not the general one about what the actor
    // holds.
    expect(policy.slots.team_member_permissions?.read).toEqual({
      kind: 'locked_off',
      reason: 'TEAM_MEMBER_PERMISSIONS_OWNER_ONLY',
    });
    // Actor and target are the same person in both lines. For an owner, being an owner takes
    // precedence over being oneself.
    expect(policyFor(actor(['owner']), ['owner'], 'actor').mode.kind).toBe('target_is_owner');
    expect(policyFor(actor(['admin']), ['admin'], 'actor').mode.kind).toBe('target_is_self');
  });

  // The values hold just what the form sends, and the rest is taken from the policy. In the third
  // row add isn't sent, but the assistant has it, so switching edit off leaves add without the
  // edit that it needs. Sending false for a locked permission is no error.
  it.each<[string, PermissionFormValues, string[]]>([
    ['a colleague reads the history', { audit_logs: { read: true } }, ['MUST_BE_LOCKED_OFF audit_logs.read']],
    ['what is locked stays as it is', { audit_logs: { read: false } }, []],
    ['adding tasks without changing them', { own_tasks: { edit: false } }, ['ADD_REQUIRES_EDIT own_tasks.add']],
    [
      'changing chairs without seeing them',
      { chairs: { read: false, add: true } },
      ['MUTATION_REQUIRES_READ chairs.add'],
    ],
  ])('%s', (_, values, expected) => {
    const errors = validateDiff(policy, values).map((error) => {
      // An error about two permissions names the one that depends on the other, so that the chairs
      // case reports chairs.add and not chairs.read. Other errors carry their pair directly.
      const { on, action } = 'dependent' in error ? error.dependent : error;
      return `${error.code} ${on}.${action}`;
    });
    expect(errors).toEqual(expected);
  });

  it('names only what changes when the actor may change nothing', () => {
    const readOnly = policyFor(actor(['admin'], 'team_member_permissions.write'), ['assistant']);
    // The assistant already has patients.view, so sending true changes nothing and gives no error.
    // Switching add off is a change and does.
    expect(validateDiff(readOnly, { patients: { view: true, add: false } })).toEqual([
      { code: 'TEAM_MEMBER_PERMISSIONS_WRITE_REQUIRED', on: 'patients', action: 'add' },
    ]);
  });

  it('points out work without its prices', () => {
    // Hiding the prices is reported as a hint by lintDiff, apart from the errors of validateDiff.
    const hits = lintDiff(policy, { non_own_treatments: { read_extra: false } });
    expect(hits.map(({ code }) => code)).toEqual(['FINANCIALS_NOT_VISIBLE']);
  });

  it('fills in what the roles grant, and keeps what was chosen', () => {
    const values: PermissionFormValues = { patients: { add: false } };
    // The defaults come from the roles passed here, doctor, and not from the assistant for whom
    // the policy was made.
    const filled = fillOmittedWithRoleDefaults(policy, values, ['doctor']);
    // The explicit false for add survives, while view, edit and archive are filled in.
    expect(filled.patients).toEqual({ view: true, add: false, edit: true, archive: true });
    // Resources on which nothing is filled in are left out instead of being listed with false.
    expect(filled.org_expenses).toBeUndefined();
    expect(filled.audit_logs).toBeUndefined();
    // The input must stay unchanged; the filled values are a new object.
    expect(values).toEqual({ patients: { add: false } });
  });
});

describe('inviting', () => {
  // Denied wallets.add but still trusted with audit_logs.read, so this admin can hand on the
  // history and not the wallets.
  const limited = actor(['admin'], 'wallets.add');
  const invite = (by: ReturnType<typeof actor>, roles: string[]) => ({
    organizationId: 'o',
    actorUserId: by.userId,
    checker: by.checker,
    roles,
  });
  const withWallets: PermissionFormValues = { wallets: { read: true, add: true } };
  const withHistory: PermissionFormValues = { audit_logs: { read: true } };

  // The last three columns are the verdict on a customization, the verdict on saved grants and
  // what may still be edited. For wallets the first two differ in kind, invalid and beyond, and
  // just the name stays editable. With the admin role the customization is empty and passes, but
  // the role itself exceeds the actor, so nothing may be edited. An assistant may invite with the
  // usual permissions, but can't customize them.
  it.each<
    [string, ReturnType<typeof actor>, string[], PermissionFormValues, judged: string, saved: string, scope: string]
  >([
    ['what the actor holds', limited, ['assistant'], withHistory, 'ok', 'ok', 'full'],
    ['what the actor lacks', limited, ['assistant'], withWallets, 'invalid', 'beyond', 'name_only'],
    ['less than usual', limited, ['assistant'], { patients: { archive: false } }, 'ok', 'ok', 'full'],
    ['roles beyond the actor', limited, ['admin'], {}, 'ok', 'role', 'none'],
    ['as usual, by a colleague', actor(['assistant']), ['assistant'], { patients: { view: true } }, 'ok', 'ok', 'full'],
    ['more than usual, by a colleague', actor(['assistant']), ['assistant'], withHistory, 'mode', 'mode', 'name_only'],
  ])('with %s', (_, by, roles, formValues, judged, saved, scope) => {
    const context = { ...invite(by, roles), formValues };
    // Reduces a judgement to one word, so that a row can state a success and a kind of failure in
    // the same way.
    const kindOf = (judgement: ReturnType<typeof judgeSavedInviteGrants>) => (judgement.ok ? 'ok' : judgement.kind);
    expect([
      kindOf(judgeInviteCustomization(context)),
      kindOf(judgeSavedInviteGrants(context)),
      inviteEditScope({ ...context, savedFormValues: formValues }),
    ]).toEqual([judged, saved, scope]);
  });

  // With no roles there is nothing that exceeds the actor, so the first check passes. The second
  // asks whether there is a grant that the actor may make, and an empty list is none.
  it('finds no fault with a draft that has no roles yet, but takes it for no grant', () => {
    expect(mayGrantInviteRoles(invite(limited, []))).toBe(true);
    expect(canActorGrantRolesAsInvite({ organizationId: 'o', roles: [], actor: limited })).toBe(false);
  });
});
