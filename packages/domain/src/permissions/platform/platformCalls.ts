import type { PlatformPermission } from './platformRegistry.ts';

type Rule = {
  /** One of these opens the call. Where it depends on the input which, the procedure asks for the very one. */
  needs: readonly [PlatformPermission, ...PlatformPermission[]];
  /** The part of the input that names a clinic. The operator must be responsible for it. */
  clinic?: 'organizationId' | 'orgId';
};

const usersRead = [{ on: 'users', action: 'read' }] as const;
const identifiersUpdate = [{ on: 'identifiers', action: 'update' }] as const;
const usersBan = [{ on: 'users', action: 'ban' }] as const;
const organizationsRead = [{ on: 'organizations', action: 'read' }] as const;
const organizationsBan = [{ on: 'organizations', action: 'ban' }] as const;
const membersList = [{ on: 'team_members', action: 'list' }] as const;
const adminsGrant = [{ on: 'admins', action: 'grant' }] as const;
const alertsRead = [{ on: 'system_alerts', action: 'read' }] as const;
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
  'organizations.activeBans': { needs: organizationsRead },
  'organizations.ban': { needs: organizationsBan, clinic: 'organizationId' },
  'organizations.unban': { needs: organizationsBan, clinic: 'organizationId' },
  'teamMembers.listClinics': { needs: membersList },
  'teamMembers.searchClinics': { needs: membersList },
  'teamMembers.listMembers': { needs: [{ on: 'team_members', action: 'read' }], clinic: 'orgId' },
  'teamMembers.setMemberDisabled': { needs: [{ on: 'team_members', action: 'update' }], clinic: 'orgId' },
} as const satisfies Record<string, Rule>;

export type PlatformCall = keyof typeof PLATFORM_CALLS;

export const platformCallRule = (call: PlatformCall): Rule => PLATFORM_CALLS[call];
