/*
 * Checks how keys of blocked times are resolved into a scope, toggled and normalized, above all
 * that `none` never stands beside other keys.
 */
import { expect, it } from 'vitest';
import { normalizeBlockedPeriods, resolveBlockedPeriodsScope, toggleBlockedPeriodsKey } from './blockedPeriods';

/**
 * `samer` and the role `doctor` overlap, which shows that an id is listed once, at its first
 * place. The null roles of `layla` must match no role and not throw.
 */
const members = [
  { id: 'rana', roles: ['owner', 'doctor'] },
  { id: 'samer', roles: ['doctor'] },
  { id: 'layla', roles: null },
];

it.each([
  [[], false, null, true],
  [['member.layla', 'none'], true, [], false],
  [['member.samer', 'role.doctor', 'member.__null__'], false, ['samer', 'rana'], true],
  [['role.owner'], false, [], false],
])(
  'resolves %j: hides all: %s; shows the members %j; shows closures of the clinic: %s',
  (keys, hidden, memberIds, includeOrgWide) => {
    expect(resolveBlockedPeriodsScope(keys, members)).toEqual({ hidden, memberIds, includeOrgWide });
  },
);

// In the second case a key that is already chosen is switched on again: it moves to the end
// instead of appearing twice.
it.each<[string[], string, boolean, string[]]>([
  [['none'], 'member.a', true, ['member.a']],
  [['member.a', 'member.b'], 'member.a', true, ['member.b', 'member.a']],
  [['member.a', 'member.b'], 'member.a', false, ['member.b']],
  [['member.a'], 'none', true, ['none']],
  [['none'], 'none', false, []],
])('%j with "%s" toggled to %s becomes %j', (keys, key, isOn, expected) => {
  expect(toggleBlockedPeriodsKey(keys, key, isOn)).toEqual(expected);
});

it('removes duplicate keys, and all others beside "none"', () => {
  expect([null, ['a', 'b', 'a'], ['a', 'none']].map(normalizeBlockedPeriods)).toEqual([[], ['a', 'b'], ['none']]);
});
