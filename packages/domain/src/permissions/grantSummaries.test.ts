/*
 * Checks the Arabic summaries of roles and permissions against the real role defaults and text
 * tables, so a change to either can fail here without any change to the summary code. One fixture
 * serves the access sentences, and one expected result serves both ways of listing deltas. The
 * first test guards the tables themselves: a key without words would otherwise go unnoticed by the
 * compiler.
 */
import { expect, it } from 'vitest';
import { buildDiffRules } from './describePolicy.ts';
import {
  describeRoles,
  listGrantDeltas,
  listGrantDeltasFromFormValues,
  pluralizeExtraGrants,
  pluralizeRemovedDefaults,
  rolesToEffectiveMap,
  summarizeGroupAccess,
} from './grantSummaries.ts';
import { ACTION_LABEL_AR, DIFF_RULE_CODE_AR, POLICY_REASON_AR } from './permissionTexts.ts';
import { PERMISSION_ACTION_MUTATES } from './registry.ts';
import { LOCKED_OFF_BY_TARGET_ROLE, LOCKED_ON_BY_TARGET_ROLE } from './roles.ts';

// The tables are typed by plain string, so a new action, lock reason or rule code compiles without
// a text. Collecting the missing keys in one list makes a failure name them all at once.
it('has words for every action, lock and rule', () => {
  const locks = [LOCKED_ON_BY_TARGET_ROLE, LOCKED_OFF_BY_TARGET_ROLE].flatMap((table) => Object.values(table).flat());
  const missing = [
    ...Object.keys(PERMISSION_ACTION_MUTATES).filter((action) => !ACTION_LABEL_AR[action]),
    ...locks.map(({ reason }) => reason).filter((reason) => !POLICY_REASON_AR[reason]),
    ...buildDiffRules()
      .map(({ code }) => code)
      .filter((code) => !DIFF_RULE_CODE_AR[code]),
  ];
  expect(missing).toEqual([]);
});

/**
 * Each entry covers a case: `patients` has both a viewing and a managing action and must appear
 * once, as managed. The actions of `non_own_treatments` and `wallet_balancing` are in neither
 * list, so those two stay out of the sentences. The empty set of `team_members` must count as no
 * access.
 */
const mixed = {
  patients: new Set(['view', 'add']),
  own_appointments: new Set(['read', 'add']),
  non_own_appointments: new Set(['read_basic']),
  non_own_treatments: new Set(['edit_financials', 'cancel_or_restore']),
  treatment_types: new Set(['view']),
  wallet_balancing: new Set(['deposit', 'withdraw']),
  own_transactions: new Set(['read']),
  team_members: new Set<string>(),
};

// For a non-doctor the own appointments drop out and the colleagues' ones are called just "the
// appointments". The financial group then has nothing left but the wallet actions, which gives
// null.
it.each([
  ['patients', true, 'يدير المرضى ومواعيده ويطّلع على مواعيد الزملاء والخدمات'],
  ['patients', false, 'يدير المرضى ويطّلع على المواعيد والخدمات'],
  ['financials', true, 'يطّلع على معاملاته المالية'],
  ['financials', false, null],
  ['clinic', true, null],
] as const)('says in a sentence what a member does with "%s", doctor: %s', (group, isDoctor, sentence) => {
  expect(summarizeGroupAccess(mixed, group, isDoctor)).toBe(sentence);
});

it('lists what differs from the defaults of the roles, in order', () => {
  const allow = { effect: 'allow' };
  const deny = { effect: 'deny' };
  // In turn: a real addition, an allowance that the doctor role already has, a denial of something
  // not held, a real removal, and an unknown pair that falls back to its raw keys.
  const overrides = [
    { on: 'insights', action: 'view', ...allow },
    { on: 'patients', action: 'view', ...allow },
    { on: 'audit_logs', action: 'read', ...deny },
    { on: 'patients', action: 'archive', ...deny },
    { on: 'rockets', action: 'launch', ...allow },
  ];
  const deltas = { added: ['الإحصائيات — الاطّلاع', 'rockets — launch'], removed: ['المرضى — الأرشفة'] };
  expect(listGrantDeltas(['doctor', 'nobody'], overrides)).toEqual(deltas);
  // The same changes as form values; the two undefined entries stand for untouched fields and must
  // leave no trace.
  const values = {
    insights: { view: true },
    patients: { view: true, archive: false, add: undefined },
    audit_logs: { read: false },
    rockets: { launch: true },
    labs: undefined,
  };
  expect(listGrantDeltasFromFormValues(['doctor', 'nobody'], values)).toEqual(deltas);
});

it('knows the defaults of several roles together', () => {
  const map = rolesToEffectiveMap(['assistant', 'doctor', 'nobody']);
  expect(map.own_treatments?.has('write')).toBe(true);
  expect(map.non_own_tasks?.has('add')).toBe(true);
  // A resource without defaults has no entry at all, not an empty set.
  expect(map.audit_logs).toBeUndefined();
});

// 0 and 103 take the `other` form, since `few` covers 3 to 10.
it.each([
  [0, '0 صلاحيّة إضافيّة ممنوحة', '0 صلاحيّة افتراضيّة محذوفة'],
  [1, 'صلاحيّة إضافيّة ممنوحة', 'صلاحيّة افتراضيّة محذوفة'],
  [2, 'صلاحيّتان إضافيّتان ممنوحتان', 'صلاحيّتان افتراضيّتان محذوفتان'],
  [10, '10 صلاحيّات إضافيّة ممنوحة', '10 صلاحيّات افتراضيّة محذوفة'],
  [103, '103 صلاحيّة إضافيّة ممنوحة', '103 صلاحيّة افتراضيّة محذوفة'],
])('counts %i in words', (count, extra, removed) => {
  expect([pluralizeExtraGrants(count, 'en'), pluralizeRemovedDefaults(count, 'en')]).toEqual([extra, removed]);
});

it('names several roles in their order', () => {
  const labels = { doctor: 'طبيب', admin: 'مدير', owner: '' };
  expect(describeRoles(['doctor', 'owner', 'admin'], labels)).toBe('طبيب / مدير');
  // The empty label and the unknown role are both dropped, and nothing left means null, not an
  // empty string.
  expect(describeRoles(['owner', 'nobody'], labels)).toBeNull();
});
