/*
 * Runs `findResponsibleParties` over one team of six and checks the tier and the names with their
 * role labels, in team order. The fixtures include a member with two roles, a disabled one, one
 * without a name, and overrides that deny or allow the right. The cases vary the reasons and what
 * the viewer may read.
 */
import type { AbilityReason } from '@quorvelane/domain/permissions';
import { expect, it } from 'vitest';
import { findResponsibleParties } from './findResponsibleParties';

/**
 * The first name doubles as the user id, which is why the overrides below are keyed by name. A
 * null name therefore also means no user id, and so no overrides.
 */
const member = (first_name: string | null, roles: string[], disabled_at: string | null = null) => ({
  id: first_name ?? '-',
  user_id: first_name,
  first_name,
  last_name: null,
  roles,
  disabled_at,
});
const members = [
  member('رنا', ['doctor', 'owner']),
  member('سامر', ['admin']),
  member('ليان', ['admin']),
  member('عمر', ['admin'], '2026-01-01'),
  member(null, ['doctor']),
  member('هدى', ['assistant']),
];
const override = (effect: string) => [{ organization_id: 'o', on: 'own_treatments', action: 'add', effect }];
/**
 * The same deny has two outcomes in the first case: the admin drops out, while the owner is still
 * expected.
 */
const overrides = new Map([
  ['رنا', override('deny')],
  ['ليان', override('deny')],
  ['هدى', override('allow')],
]);
const denied: AbilityReason = { type: 'permission', code: 'denied', on: 'own_treatments', action: 'add' };
const offline: AbilityReason = { type: 'connectivity', code: 'offline' };

// `offline` comes first in the first case, yet people are named, since a missing permission
// outweighs connectivity whatever the order of the reasons.
it.each<[string, AbilityReason[], canReadMembers: boolean, canReadPermissions: boolean, string, string[]]>([
  [
    'all who hold the right',
    [offline, denied],
    true,
    true,
    'members',
    ['رنا المالك', 'سامر مدير', '(عضو بلا اسم) طبيب', 'هدى مساعد'],
  ],
  ['the owners alone', [denied], true, false, 'owners', ['رنا المالك']],
  ['nobody to those who may not know the team', [denied], false, true, 'generic', []],
  ['nobody when no right is missing', [offline], true, true, 'generic', []],
])('names %s', (_, reasons, canReadMembers, canReadPermissions, tier, names) => {
  const question = { reasons, organizationId: 'o', members, overrides, canReadMembers, canReadPermissions };
  const found = findResponsibleParties(question);
  expect(found.tier).toBe(tier);
  expect(found.people.map(({ name, roleLabel }) => `${name} ${roleLabel}`)).toEqual(names);
});
