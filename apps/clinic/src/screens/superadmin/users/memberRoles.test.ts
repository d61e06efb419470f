/*
 * Checks how chosen roles are fitted to the clinic's mode, and how they are written in one line.
 */
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import type { OrganizationMode } from '@quorvelane/superadmin-db/accountForms';
import { expect, it } from 'vitest';
import { formatRoles, reconcileRolesForMode } from './memberRoles';

it.each<[OrganizationMode, MemberRole[], MemberRole[]]>([
  ['new', ['assistant'], ['owner', 'assistant']],
  ['existing', ['doctor', 'owner'], ['doctor']],
  ['none', ['doctor'], []],
])('makes nobody the owner of an existing clinic, and gives a new one an owner: %s', (mode, roles, fitting) => {
  expect(reconcileRolesForMode(mode, roles)).toEqual(fitting);
});

it('names roles in one line', () => {
  // Splitting '' gives [''], which the filter empties, so this case has no roles; 'nurse' comes
  // back as its own label.
  expect(['doctor,admin', 'nurse', ''].map((roles) => formatRoles(roles.split(',').filter(Boolean)))).toEqual([
    'طبيب ومدير',
    'nurse',
    'بلا دور',
  ]);
});
