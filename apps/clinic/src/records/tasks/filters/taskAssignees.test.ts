/*
 * Checks the steps from pressed pills to the tasks that are shown: which roles are offered, how
 * keys become a filter and turn back into keys, and whose tasks a filter lets through. Choosing a
 * pill is tested with the previous filter at hand, since what gets dropped depends on what was
 * chosen before. The cases share one blank filter and one small team.
 */
import { expect, it } from 'vitest';
import { assigneeSelectionKeys, parseAssigneeSelectionKeys, resolveAssigneeExclusivity } from './assigneeSelection';
import { type TaskAssigneeFilter, visibleRoleBundles } from './taskAssignees';
import { resolveTaskScope } from './taskScope';

const NOTHING: TaskAssigneeFilter = { mine: false, unassigned: false, roles: null, members: null };
const MEMBERS = [
  { id: 'rana', roles: ['owner', 'doctor'] },
  { id: 'omar', roles: ['doctor', 'admin'] },
  { id: 'sami', roles: ['assistant'] },
];

it('offers roles that several members have, to those who see the tasks of others', () => {
  expect(visibleRoleBundles(MEMBERS, true)).toEqual(['doctor']);
  // Without `rana`, each remaining role has a single holder.
  expect(visibleRoleBundles(MEMBERS.slice(1), true)).toEqual([]);
  expect(visibleRoleBundles(MEMBERS, false)).toEqual([]);
});

it.each([
  [['member.omar'], 'unassigned', ['unassigned']],
  [['unassigned'], 'member.omar', ['member.omar']],
  [['mine', 'member.omar'], 'role.doctor', ['role.doctor']],
  [['role.doctor'], 'role.admin', ['role.doctor', 'role.admin']],
  [['role.doctor'], 'mine', ['mine']],
  [['mine'], 'member.omar', ['mine', 'member.omar']],
])('with %j chosen, choosing %s leaves %j', (before, pressed, after) => {
  const filterOf = (prev: TaskAssigneeFilter, keys: string[]) =>
    resolveAssigneeExclusivity({ prev, next: parseAssigneeSelectionKeys(keys) });
  // Starting from the blank filter, all of `before` counts as newly chosen, so it must be a
  // combination that the rules allow.
  const prev = filterOf(NOTHING, before);
  // The old keys stay in the list, and only the comparison with `prev` tells which one is new:
  // `role.doctor` after `mine` and `member.omar` is a new role, so it clears both.
  const next = filterOf(prev, [...before, pressed]);
  expect(assigneeSelectionKeys(next)).toEqual(after);
  // Clearing every pill must give null for roles and members, not empty lists.
  expect(filterOf(next, [])).toEqual(NOTHING);
});

it("ignores roles by which tasks can't be filtered", () => {
  // `owner` has the prefix but is not among the roles to choose from, and `reset` has no prefix,
  // so both are dropped.
  expect(parseAssigneeSelectionKeys(['role.owner', 'reset', 'role.admin']).roles).toEqual(['admin']);
});

/**
 * Empty `ids` alone restrict nothing, so a choice that matches nobody has to set `hidden`;
 * otherwise it would look like no choice at all.
 */
const everybody = { hidden: false, ids: [], includeUnassigned: false };
it.each<[string, Partial<TaskAssigneeFilter>, string | null, object]>([
  ['nothing is chosen', {}, 'rana', everybody],
  ['one has two of the roles', { roles: ['doctor', 'admin'] }, 'rana', { ...everybody, ids: ['rana', 'omar'] }],
  ['the viewer is chosen twice', { mine: true, members: ['rana'] }, 'rana', { ...everybody, ids: ['rana'] }],
  ['nobody has the role', { roles: ['admin'] }, 'rana', { ...everybody, hidden: true }],
  ['the viewer is not known yet', { mine: true }, null, { ...everybody, hidden: true }],
  ['tasks without an assignee are chosen', { members: [null] }, 'rana', { ...everybody, includeUnassigned: true }],
])('knows whose tasks are shown when %s', (_, filter, viewer, scope) => {
  // A filter that starts with `admin` runs against `sami` alone, so nobody holds the role. The
  // case with two roles starts with `doctor` and keeps the whole team, where `omar` has both but
  // is listed once.
  const members = filter.roles?.[0] === 'admin' ? MEMBERS.slice(2) : MEMBERS;
  expect(resolveTaskScope({ ...NOTHING, ...filter }, viewer, members)).toEqual(scope);
});
