import type { PlatformPermission } from './platformRegistry.ts';

type Rule = {
  /** Any one of these permissions opens the call. Where the input decides which, the procedure asks for that one. */
  needs: readonly [PlatformPermission, ...PlatformPermission[]];
  /** The part of the input that names a clinic. The operator must be responsible for it. */
  clinic?: 'organizationId' | 'orgId';
};

const usersRead = [{ on: 'users', action: 'read' }] as const;
const identifiersUpdate = [{ on: 'identifiers', action: 'update' }] as const;
const usersBan = [{ on: 'users', action: 'ban' }] as const;
const organizationsRead = [{ on: 'organizations', action: 'read' }] as const;
const organizationsBan = [{ on: 'organizations', action: 'ban' }] as const;
const membersList = { on: 'team_members', action: 'list' } as const;
const membersRead = { on: 'team_members', action: 'read' } as const;
const adminsGrant = [{ on: 'admins', action: 'grant' }] as const;
const alertsRead = [{ on: 'system_alerts', action: 'read' }] as const;
const organizationsAssign = [{ on: 'organizations', action: 'assign' }] as const;
const gateRead = [{ on: 'signup_gate', action: 'read' }] as const;
const gateUpdate = [{ on: 'signup_gate', action: 'update' }] as const;
const reviewsRead = [{ on: 'signup_reviews', action: 'read' }] as const;
const reviewsDecide = [{ on: 'signup_reviews', action: 'decide' }] as const;
const demoRead = [{ on: 'demo_accounts', action: 'read' }] as const;
const demoCreate = [{ on: 'demo_accounts', action: 'create' }] as const;
const capabilitiesRead = [{ on: 'client_capabilities', action: 'read' }] as const;
const capabilitiesUpdate = [{ on: 'client_capabilities', action: 'update' }] as const;

/**
 * Who may call what of `platform.`: the server refuses everybody else, and the console offers it to nobody else. Changes
 * also need a second factor as fresh as `stepUpRuleFor` says.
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
  // Whoever sees no list finds the clinics that they look after by a search.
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
  // Also asks for the right to delete clinics.
  'appReview.revoke': { needs: demoCreate },
  'clone.clonableOrganizations': { needs: demoRead },
  'clone.status': { needs: demoRead },
  'clone.start': { needs: demoCreate },
  'clone.cleanup': { needs: demoCreate },
} as const satisfies Record<string, Rule>;

export type PlatformCall = keyof typeof PLATFORM_CALLS;

export const platformCallRule = (call: PlatformCall): Rule => PLATFORM_CALLS[call];
