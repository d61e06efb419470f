/*
 * Checks what pressing a group's checkbox asks for when one of its permissions is locked off. The
 * subgroup is shown alone with fixed values, so the test sees the request and not its effect.
 */
import { screen } from '@testing-library/react';
import Users from 'lucide-react-native/icons/users';
import { expect, it, vi } from 'vitest';
import { openTestClinic } from '#test/openTestClinic';
import { Subgroup } from './Subgroup';

// With add and edit on, the press must turn the group off, although the locked archive keeps it
// from being complete. With edit off, it must turn the group on.
it.each([
  [{ add: true, edit: true }, false],
  [{ add: true, edit: false }, true],
])('turns the permissions %o of a group to %s, also if one of it is locked', async (chosen, isOn) => {
  const clinic = await openTestClinic();
  const toggle = vi.fn();
  const free = { kind: 'toggleable', initial: false } as const;
  const user = await clinic.show(
    <Subgroup
      title="المرضى"
      icon={Users}
      resource="patients"
      slots={{ add: free, edit: free, archive: { kind: 'locked_off', reason: 'DELEGATION_LIMIT_NOT_HELD' } }}
      values={{ patients: chosen }}
      errorsBySlot={new Map()}
      onToggle={() => {}}
      onSubgroupToggle={toggle}
    />,
  );
  await user.click(screen.getByTestId('permissions-patients'));
  expect(toggle).toHaveBeenCalledExactlyOnceWith('patients', isOn);
  await clinic.close();
});
