/*
 * Renders `usePartRemark` for each list under a role with some abilities denied, and checks which
 * lists are said to be incomplete.
 */
import { AbilityChecker } from '@quorvelane/domain/permissions';
import type { MemberRole } from '@quorvelane/domain/permissions/roles';
import { cleanup, render } from '@testing-library/react';
import { afterEach, expect, it } from 'vitest';
import { AbilityCheckerProvider } from '#/library/permissions/abilityChecker';
import { PermissionCheckerContext } from '#/library/permissions/permissionChecker';
import { permissionCheckerOf } from '#test/permissionCheckerOf';
import { usePartRemark } from './usePartRemark';

afterEach(cleanup);

/**
 * The paragraphs are found in this order, so the expected lists must follow it too.
 */
const LISTS = ['debts', 'treatments', 'labWork', 'appointments', 'tasks'] as const;
type List = (typeof LISTS)[number];
/**
 * A hook can run only within a component, so this one shows the list's key if there is a remark,
 * and nothing otherwise.
 */
const Remark = ({ list }: { list: List }) => usePartRemark(list).length > 0 && <p>{list}</p>;

// For the assistant who is denied both abilities for own work, the hook drops these from the
// needed ones, so no remark is left. The doctor gets one for each list except the appointments.
it.each<[MemberRole, string[], List[]]>([
  ['owner', [], []],
  ['assistant', [], []],
  ['assistant', ['non_own_appointments.read_basic'], ['appointments']],
  // No treatment can be an assistant's own.
  ['assistant', ['own_treatments.read', 'own_transactions.read'], []],
  // Without colleagues' prices and payments.
  ['doctor', [], ['debts', 'treatments', 'labWork', 'tasks']],
])('tells those who get a file of a %s without %j what is only a part: %j', (role, denied, expected) => {
  // The same permissions go into both providers, so that the roles and the abilities the hook
  // reads can't contradict each other.
  const permission = permissionCheckerOf([role], denied);
  const checker = new AbilityChecker({ permission, connectivity: null });
  const { container } = render(
    <PermissionCheckerContext value={permission}>
      <AbilityCheckerProvider value={checker}>
        {LISTS.map((list) => (
          <Remark key={list} list={list} />
        ))}
      </AbilityCheckerProvider>
    </PermissionCheckerContext>,
  );
  expect([...container.querySelectorAll('p')].map(({ textContent }) => textContent)).toEqual(expected);
});
