/*
 * Checks the words shown for platform permissions: labels, role tiles, the access sentence of a
 * group and the list of exceptions. The labels are compared with the registry, so a permission
 * left without a group or a text fails here.
 */
import { expect, it } from 'vitest';
import { listPlatformGrantDeltas, summarizePlatformGroupAccess } from './platformGrants.ts';
import { allPlatformPermissions } from './platformRegistry.ts';
import {
  allPlatformPairs,
  PLATFORM_PERMISSION_GROUPS,
  pairLabel,
  platformRoleOptions,
  resourceLabel,
} from './platformTexts.ts';

it('shows everything that can be permitted, once and in words', () => {
  const labels = allPlatformPairs().map(pairLabel);
  // Both sides are sorted because the groups show the resources in another order than the
  // registry.
  expect(labels.toSorted()).toEqual(allPlatformPermissions.map(pairLabel).toSorted());
  expect(new Set(labels).size).toBe(labels.length);
  // A missing text falls back to its key, such as "users", whose Latin letters this pattern finds.
  expect(labels.filter((label) => /[a-z_]/.test(label))).toEqual([]);
  // The server may grant what only a later version has words for.
  expect(resourceLabel('rockets')).toBe('rockets');
});

it('offers every role but that of the owner', () => {
  const options = platformRoleOptions('role');
  expect(options.map(({ testID, isDisabled }) => [testID, isDisabled])).toEqual([
    ['role-superadmin_owner', true],
    ['role-superadmin_reseller', false],
    ['role-superadmin_support', false],
  ]);
  // The owner's tile alone has a note, since it alone is disabled.
  expect(options.filter(({ note }) => note)).toHaveLength(1);
});

const read = [
  { on: 'users', action: 'read' },
  { on: 'organizations', action: 'read' },
];
// In the first case the clinics come first although users is held first: the group sets the order.
// In the second, users.update makes users managed, so they aren't repeated among what is viewed.
// In the third, insights belongs to another group, which gives null.
it.each([
  ['reads only', read, 'يطّلع على العيادات والمستخدمون'],
  ['changes one', [...read, { on: 'users', action: 'update' }], 'يدير المستخدمون ويطّلع على العيادات'],
  ['holds other groups', [{ on: 'insights', action: 'view' }], null],
])('says in a sentence what somebody does who %s', (_who, held, sentence) => {
  const [clinics] = PLATFORM_PERMISSION_GROUPS;
  expect(clinics && summarizePlatformGroupAccess(held, clinics)).toBe(sentence);
});

// The role already brings users.read and lacks insights.view, so allowing the one and denying the
// other changes nothing. Just ban is added and update removed.
it('lists only the exceptions that change something', () => {
  expect(
    listPlatformGrantDeltas(
      ['superadmin_support'],
      [
        { on: 'users', action: 'read', effect: 'allow' },
        { on: 'users', action: 'update', effect: 'deny' },
        { on: 'users', action: 'ban', effect: 'allow' },
        { on: 'insights', action: 'view', effect: 'deny' },
      ],
    ),
  ).toEqual({ added: ['المستخدمون — حظر وإلغاء حظر'], removed: ['المستخدمون — تعديل'] });
});
