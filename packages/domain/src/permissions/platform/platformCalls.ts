/*
 * Maps each procedure name to the permissions that open it and, for some, to the input field that
 * names a clinic. Pairs used by several procedures are constants, so that those procedures can't
 * drift apart. A caller looks up a rule by name through platformCallRule, and holding one entry of
 * its needs is enough.
 */
import type { PlatformPermission } from './platformRegistry.ts';

/**
 * The tuple type demands at least one permission, so a rule can't be written with an empty list
 * that nobody could satisfy.
 */
type Rule = {
  /** One of these permissions is enough. If it depends on the input which one, the procedure checks that itself. */
  needs: readonly [PlatformPermission, ...PlatformPermission[]];
  /** The field of the input with a clinic's id. The operator must be responsible for that clinic. */
  clinic?: 'organizationId' | 'orgId';
};

/**
 * Opens search, get and memberships, but not users.list, which needs the separate list action. By
 * default a support operator can therefore look somebody up but not page through everyone.
 */
const usersRead = [{ on: 'users', action: 'read' }] as const;
/**
 * Kept apart from users.update: support and reseller operators hold that by default, and still
 * can't change an email or a phone number without an override.
 */
const identifiersUpdate = [{ on: 'identifiers', action: 'update' }] as const;
/**
 * One permission covers both directions, so whoever may ban a user may also lift the ban. Among
 * the role defaults just the owner has it.
 */
const usersBan = [{ on: 'users', action: 'ban' }] as const;
/**
 * Of the calls that use this, clinicAssignments.forClinic also names a clinic field. The others,
 * such as organizations.list, have no clinic to check.
 */
const organizationsRead = [{ on: 'organizations', action: 'read' }] as const;
/**
 * Both calls that use this also set clinic, so the permission alone isn't enough: the operator
 * must be responsible for the clinic too.
 */
const organizationsBan = [{ on: 'organizations', action: 'ban' }] as const;
/**
 * This and membersRead are single permissions, not lists, because teamMembers.searchClinics
 * combines them. Support operators have read but not list by default, so that search is open to
 * them while teamMembers.listClinics is not.
 */
const membersList = { on: 'team_members', action: 'list' } as const;
const membersRead = { on: 'team_members', action: 'read' } as const;
/**
 * Needed even to search for candidates, since that is a step of granting; admins.read opens the
 * list of operators alone.
 */
const adminsGrant = [{ on: 'admins', action: 'grant' }] as const;
/**
 * Reading doesn't open tx.upload, which needs create, update or delete on the same resource.
 */
const alertsRead = [{ on: 'system_alerts', action: 'read' }] as const;
/**
 * Assigning and unassigning share this, and both are bound to the clinic in organizationId.
 */
const organizationsAssign = [{ on: 'organizations', action: 'assign' }] as const;
/**
 * Support operators have this by default and can check a domain with it, but can't block one.
 */
const gateRead = [{ on: 'signup_gate', action: 'read' }] as const;
/**
 * Covers the mode as well as the list of domains, so the two can't be granted separately.
 */
const gateUpdate = [{ on: 'signup_gate', action: 'update' }] as const;
/**
 * Also enough for revealPatientSample and rescore, so granting read gives more than the list and
 * the details.
 */
const reviewsRead = [{ on: 'signup_reviews', action: 'read' }] as const;
/**
 * Banning from a review needs this permission, not users.ban.
 */
const reviewsDecide = [{ on: 'signup_reviews', action: 'decide' }] as const;
/**
 * Shared by the appReview and clone procedures, so a grant for one opens the reading side of the
 * other.
 */
const demoRead = [{ on: 'demo_accounts', action: 'read' }] as const;
/**
 * Also covers rotating passwords, revoking and cleaning up; there is no separate action for ending
 * what was created.
 */
const demoCreate = [{ on: 'demo_accounts', action: 'create' }] as const;
const capabilitiesRead = [{ on: 'client_capabilities', action: 'read' }] as const;
const capabilitiesUpdate = [{ on: 'client_capabilities', action: 'update' }] as const;

/**
 * The permissions that the procedures of `platform.` need. The server checks them, and the console only offers what
 * they allow. Changes also need a recent second factor, by `stepUpRuleFor`.
 */
export const PLATFORM_CALLS = {
  'systemAlerts.list': { needs: alertsRead },
  'alertTranslations.list': { needs: alertsRead },
  'tx.upload': {
    needs: [
      { on: 'system_alerts', action: 'create' },
      { on: 'system_alerts', action: 'update' },
      { on: 'system_alerts', action: 'delete' },
    ],
  },
  'admins.list': { needs: [{ on: 'admins', action: 'read' }] },
  'admins.searchCandidates': { needs: adminsGrant },
  'admins.setRoles': { needs: adminsGrant },
  'admins.setOverride': { needs: adminsGrant },
  'admins.clearOverride': { needs: adminsGrant },
  'clientCapabilities.list': { needs: capabilitiesRead },
  'clientCapabilities.lagging': { needs: capabilitiesRead },
  'clientCapabilities.setOverride': { needs: capabilitiesUpdate },
  'clientCapabilities.clearOverride': { needs: capabilitiesUpdate },
  'users.search': { needs: usersRead },
  'users.get': { needs: usersRead },
  'users.memberships': { needs: usersRead },
  'users.list': { needs: [{ on: 'users', action: 'list' }] },
  'users.create': { needs: [{ on: 'users', action: 'create' }] },
  'users.updateProfile': { needs: [{ on: 'users', action: 'update' }] },
  'users.changeEmail': { needs: identifiersUpdate },
  'users.setPhone': { needs: identifiersUpdate },
  'users.setPassword': { needs: [{ on: 'passwords', action: 'reset' }] },
  'users.assign': {
    needs: [
      { on: 'team_members', action: 'create' },
      { on: 'organizations', action: 'create' },
    ],
  },
  'users.removeMembership': { needs: [{ on: 'team_members', action: 'delete' }] },
  'users.ban': { needs: usersBan },
  'users.unban': { needs: usersBan },
  'organizations.list': { needs: organizationsRead },
  'organizations.search': { needs: organizationsRead },
  'organizations.directory': { needs: organizationsRead },
  'organizations.activeBans': { needs: organizationsRead },
  'organizations.ban': { needs: organizationsBan, clinic: 'organizationId' },
  'organizations.unban': { needs: organizationsBan, clinic: 'organizationId' },
  'clinicAssignments.forClinic': { needs: organizationsRead, clinic: 'organizationId' },
  'clinicAssignments.assign': { needs: organizationsAssign, clinic: 'organizationId' },
  'clinicAssignments.unassign': { needs: organizationsAssign, clinic: 'organizationId' },
  'teamMembers.listClinics': { needs: [membersList] },
  // Operators who may not list clinics find those that they look after by a search.
  'teamMembers.searchClinics': { needs: [membersList, membersRead] },
  'teamMembers.listMembers': { needs: [membersRead], clinic: 'orgId' },
  'teamMembers.setMemberDisabled': { needs: [{ on: 'team_members', action: 'update' }], clinic: 'orgId' },
  'signupGate.status': { needs: gateRead },
  'signupGate.listDomains': { needs: gateRead },
  'signupGate.checkDomain': { needs: gateRead },
  'signupGate.setMode': { needs: gateUpdate },
  'signupGate.blockDomain': { needs: gateUpdate },
  'signupGate.unblockDomain': { needs: gateUpdate },
  'signupReviews.list': { needs: reviewsRead },
  'signupReviews.get': { needs: reviewsRead },
  'signupReviews.revealPatientSample': { needs: reviewsRead },
  'signupReviews.rescore': { needs: reviewsRead },
  'signupReviews.clear': { needs: reviewsDecide },
  'signupReviews.ban': { needs: reviewsDecide },
  'appReview.list': { needs: demoRead },
  'appReview.get': { needs: demoRead },
  'appReview.preview': { needs: demoRead },
  'appReview.createSet': { needs: demoCreate },
  'appReview.rotatePassword': { needs: demoCreate },
  // The procedure also checks the permission to delete clinics.
  'appReview.revoke': { needs: demoCreate },
  'clone.clonableOrganizations': { needs: demoRead },
  'clone.status': { needs: demoRead },
  'clone.start': { needs: demoCreate },
  'clone.cleanup': { needs: demoCreate },
} as const satisfies Record<string, Rule>;

/**
 * The table uses satisfies instead of a type annotation, which keeps this a union of the exact
 * names. With an annotation it would be plain string and a misspelt call would compile.
 */
export type PlatformCall = keyof typeof PLATFORM_CALLS;

/**
 * Widens the literal entry to Rule, so that callers can read clinic on any call and get undefined
 * where it isn't set.
 */
export const platformCallRule = (call: PlatformCall): Rule => PLATFORM_CALLS[call];
