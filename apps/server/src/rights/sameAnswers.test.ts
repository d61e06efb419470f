/*
 * Asks the member's screens and the server the same questions and reports where the answers
 * differ. Samples are stored once while the module loads; the tests then set a role, an override
 * or a lock in a transaction, resolve the rights and compare. The screen's answer comes from a
 * checker built from synced rows, the server's from really sending the sample or judging its
 * audience. Transactions are rolled back after use, so all situations share one clinic and one set
 * of samples. A second test sends writes by which members would raise their own rights.
 */
import { randomUUID } from 'node:crypto';
import {
  AbilityChecker,
  allAbilities,
  isMutatingPermission,
  lookupSpec,
  MEMBER_ROLES,
  PermissionChecker,
  permissionKey,
  permissionOf,
  permissionPayloadFromRows,
  READ_EQUIVALENT,
  type Resource,
} from '@quorvelane/domain/permissions';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { afterAll, expect, it } from 'vitest';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { audienceOf, mayRead } from './readRights.ts';
import { resolveRights } from './resolveRights.ts';
import { rightsOf } from './rightsOf.ts';

/**
 * Awaited at the top level because the constants below already write rows to this server's store.
 */
const server = await startTestServer();
afterAll(() => server.stop());

const { members, organizationId } = await server.makeClinic({ me: ['owner'], colleague: ['owner'] });
const { rows, store } = server.services;
const { userId, memberId } = members.me;
const clinic = { organization_id: organizationId };
const own = { user_id: userId, ...clinic };
const now = '2026-03-01T09:00:00.000Z';

type Values = Record<string, string | number | null>;
/** A transaction that needs the right, or a row that only those who have it get onto their devices. */
type Sample = Write | { writes: Write[] } | { row: [TableName, string] };

/**
 * Commits, unlike the work done in `trying`, so the row is there for every later situation. The
 * new id comes last and wins over one in `values`, while `created_at` is only a default.
 */
const stored = (table: TableName, values: Values): string => {
  const id = randomUUID();
  store.transaction(() => rows.write(table, { created_at: now, ...values, id } as StoredRow<TableName>));
  return id;
};
/**
 * The id is drawn once per sample, yet the sample can be sent again and again, because each insert
 * is rolled back.
 */
const adds = (table: TableName, values: Values = clinic): Sample => ['insert', table, randomUUID(), values];
/**
 * The row to change is stored as soon as the sample is made. Only the update itself is tried
 * later.
 */
const edits = (table: TableName, values: Values, change: Values): Sample => [
  'update',
  table,
  stored(table, values),
  change,
];
const deletes = (table: TableName, values: Values = clinic): Sample => ['delete', table, stored(table, values)];
/**
 * Keeps only the id; the row is read when the question is asked.
 */
const gets = (table: TableName, values: Values = clinic): Sample => ({ row: [table, stored(table, values)] });

const mine = { assigned_organization_member_id: memberId };
const theirs = { assigned_organization_member_id: members.colleague.memberId };
const patient = { patient_profile_id: stored('patient_profiles', { ...clinic, first_name: 'سامر' }) };

/**
 * The edit sets `created_at` a day later than the stored `now`. It has to differ, as a change
 * without effect may be skipped instead of being checked.
 */
const catalogue = (resource: string, table: TableName, values: Values = clinic): Record<string, Sample> => ({
  [`${resource}.add`]: adds(table, values),
  [`${resource}.edit`]: edits(table, values, { created_at: '2026-03-02T09:00:00.000Z' }),
  [`${resource}.delete`]: deletes(table, values),
});

/**
 * Builds the same samples for the member's own work and for a colleague's. A key with several
 * permissions, such as `lab_work.delete own_treatments.delete`, means that the screen asks for all
 * of them.
 */
const work = (whose: 'own' | 'non_own'): Record<string, Sample> => {
  const assigned = whose === 'own' ? mine : theirs;
  // The two sides name their rights differently: `own_treatments.write` corresponds to
  // `non_own_treatments.edit`, and `own_appointments.read` to `non_own_appointments.read_basic`.
  const [basic, edit] = whose === 'own' ? ['read', 'write'] : ['read_basic', 'edit'];
  const treatment = { ...patient, ...assigned };
  // Names no kind, so it is judged by the doctor of its treatment. Lab work and documents below
  // hang on that same treatment.
  const payment = { ...clinic, treatment_id: stored('treatments', treatment), amount: 5 };
  const ofTreatment = { treatment_id: payment.treatment_id };
  const document = { ...patient, ...ofTreatment };
  const task = { ...clinic, ...assigned };
  return {
    [`${whose}_treatments.${basic}`]: gets('treatments', treatment),
    [`${whose}_treatments.add`]: adds('treatments', treatment),
    [`${whose}_treatments.${edit}`]: edits('treatments', treatment, { notes: 'ب' }),
    [`${whose}_treatments.edit_financials`]: edits('treatments', treatment, { amount: 7 }),
    [`${whose}_treatments.delete`]: deletes('treatments', treatment),
    [`lab_work.add ${whose}_treatments.add ${whose}_treatments.${edit}`]: adds('lab_work_items', ofTreatment),
    [`lab_work.edit ${whose}_treatments.${edit}`]: edits('lab_work_items', ofTreatment, { notes: 'ب' }),
    [`lab_work.delete ${whose}_treatments.delete`]: deletes('lab_work_items', ofTreatment),
    [`patients.edit ${whose}_treatments.add`]: adds('patient_documents', document),
    [`patients.edit ${whose}_treatments.${edit}`]: edits('patient_documents', document, { name: 'ب' }),
    [`patients.edit ${whose}_treatments.delete`]: deletes('patient_documents', document),

    [`${whose}_appointments.${basic}`]: gets('patient_appointments', treatment),
    [`${whose}_appointments.add`]: adds('patient_appointments', treatment),
    [`${whose}_appointments.edit`]: edits('patient_appointments', treatment, { notes: 'ب' }),
    [`${whose}_appointments.cancel_or_restore`]: edits('patient_appointments', treatment, {
      status: 'cancelled',
      canceled_at: now,
    }),
    [`${whose}_appointments.delete`]: deletes('patient_appointments', treatment),

    [`${whose}_transactions.read`]: gets('transactions', payment),
    [`${whose}_transactions.add`]: adds('transactions', payment),
    [`${whose}_transactions.write`]: edits('transactions', payment, { amount: 7 }),
    [`${whose}_transactions.delete`]: deletes('transactions', payment),

    [`${whose}_tasks.read`]: gets('todos', task),
    [`${whose}_tasks.add`]: adds('todos', task),
    [`${whose}_tasks.edit`]: edits('todos', task, { notes: 'ب' }),
    [`${whose}_tasks.delete`]: deletes('todos', task),
  };
};

/**
 * Has no treatment, so an expense made with it belongs to whoever created it.
 */
const money = (kind: string, createdBy = memberId) => ({ ...clinic, kind, amount: 5, created_by_member_id: createdBy });
const ownExpense = money('paid_by_organization_as_expense');
const othersExpense = money('paid_by_organization_as_expense', members.colleague.memberId);

const payout = {
  ...money('paid_by_organization_to_organization_member'),
  payee_organization_association_id: members.colleague.memberId,
};

/** Keyed by the permission that the screens ask for; where they ask for several, all must be allowed. */
const samples: Record<string, Sample> = {
  'patients.view': gets('patient_profiles'),
  'patients.add': adds('patient_profiles'),
  'patients.edit': edits('patient_profiles', clinic, { first_name: 'ب' }),
  'patients.archive': edits('patient_profiles', clinic, { archived_at: now }),
  ...work('own'),
  ...work('non_own'),

  'own_org_expenses.read': gets('transactions', ownExpense),
  'own_org_expenses.add': adds('transactions', ownExpense),
  'org_expenses.add_any': adds('transactions', ownExpense),
  'own_org_expenses.edit': edits('transactions', ownExpense, { amount: 7 }),
  'own_org_expenses.delete': deletes('transactions', ownExpense),
  'non_own_org_expenses.read': gets('transactions', othersExpense),
  'non_own_org_expenses.edit': edits('transactions', othersExpense, { amount: 7 }),
  'non_own_org_expenses.delete': deletes('transactions', othersExpense),
  'member_payouts.add': adds('transactions', payout),
  'member_payouts.edit': edits('transactions', payout, { amount: 7 }),
  'member_payouts.delete': deletes('transactions', payout),
  'wallet_balancing.read': gets('transactions', money('added_to_organization_capital')),
  'wallet_balancing.deposit': adds('transactions', money('added_to_organization_capital')),
  'wallet_balancing.withdraw': adds('transactions', money('deducted_from_organization_capital')),
  'wallet_balancing.delete': deletes('transactions', money('deducted_from_organization_capital')),
  'wallet_transfers.read': gets('transactions', money('transferred_into_wallet')),
  'wallet_transfers.add': {
    writes: (['transferred_out_of_wallet', 'transferred_into_wallet'] as const).map((kind) => [
      'insert',
      'transactions',
      randomUUID(),
      { ...money(kind), transfer_group_id: organizationId },
    ]),
  },
  'wallet_transfers.delete': deletes('transactions', money('transferred_into_wallet')),

  ...catalogue('treatment_types', 'treatment_type_organization_customizations'),
  ...catalogue('patient_labels', 'patient_profile_labels'),
  ...catalogue('treatment_labels', 'treatment_labels'),
  ...catalogue('expense_categories', 'expense_categories'),
  ...catalogue('chairs', 'chairs'),
  ...catalogue('labs', 'labs'),
  ...catalogue('wallets', 'wallets'),
  ...catalogue('patient_intake_forms', 'form_templates', { ...clinic, type: 'patient' }),
  ...catalogue('treatment_forms', 'form_templates', { ...clinic, type: 'treatment' }),
  'wallets.read_extra': gets('wallet_bank_details', { wallet_id: stored('wallets', clinic) }),
  'wallets.name_default': adds('default_wallet_names', { ...clinic, currency: 'USD', name: 'الصندوق' }),
  'organization_settings.edit': adds('organization_preferences', { ...clinic, hour_cycle: 'h24' }),
  'team_members.read': gets('user_organization_invites'),
  'org_backups.read': gets('backup_records'),
};

/** Does the work in a transaction and rolls that back. */
const trying = <T>(work: () => T): T => {
  // Carries the result out of the callback, which ends by throwing and so can't return it.
  const done: T[] = [];
  const undo = new Error('undo');
  try {
    store.transaction(() => {
      done.push(work());
      // Thrown after successful work, too, since that is what rolls the transaction back. Calls
      // are nested, an override within a role, so an inner one must undo its own writes and leave
      // the outer ones in place.
      throw undo;
    });
  } catch (error) {
    // Compared by identity, so that a real error in the work still fails the test.
    if (error !== undo) throw error;
  }
  return done[0] as T;
};

/** The checker of the member's own screens, from the rows that are synced to them. */
const screenChecker = () => {
  const membership = rows.read('user_organization_associations', memberId);
  const deletion = rows.read('organizations', organizationId)?.deletion_scheduled_for ?? null;
  const member = { uoa_id: memberId, roles: membership?.roles ?? null, deletion_scheduled_for: deletion };
  const granted = rows.find('resolved_permissions', own).map((row) => ({ ...row, ...member }));
  // Stands for the membership itself, with no right in it. So there is a row to build the payload
  // from even when a role and its overrides grant nothing.
  const none = { ...clinic, ...member, resource: null, action: null };
  const payload = permissionPayloadFromRows([none, ...granted], userId);
  if (!payload) throw new Error('No permissions');
  return new AbilityChecker({
    permission: PermissionChecker.fromCache(payload, userId, organizationId),
    connectivity: null,
  });
};

/**
 * Answers with a text when something other than a lack of rights got in the way. A text equals
 * neither true nor false, so a sample refused as invalid is reported as a difference and doesn't
 * pass for a denial.
 */
const serverAllows = (asked: string): boolean | string => {
  // Read anew for each question, because the role, overrides and lock change between situations.
  const rights = rightsOf(rows, userId, organizationId);
  if (!rights) return 'no member';
  const sample = samples[asked];
  // What is neither uploaded nor synced is asked for by name.
  if (!sample) return rights.may(asked);
  if ('row' in sample) {
    const [table, id] = sample.row;
    // Without `find`, which only tables with the read right `payments` need.
    return mayRead(audienceOf(table, rows.read(table, id) as StoredRow<TableName>, rows.read), rights);
  }
  // An accepted upload must not stay either, or later questions would meet a changed row. `send`
  // returns the refusals, so an empty list means that the server took the writes.
  const [refusal] = trying(() =>
    makeDevice(() => server.services, userId).send(...('writes' in sample ? sample.writes : [sample])),
  );
  if (!refusal) return true;
  return refusal.code === 'forbidden' ? false : `${refusal.code}: ${refusal.message}`;
};

/** What the member can't read stands on no screen, and nobody can press anything there. */
const isHidden = (checker: AbilityChecker, name: string) => {
  // Applies only to changes whose resource has a reading right in `READ_EQUIVALENT`; without one,
  // nothing counts as hidden.
  const { on, action } = permissionOf(name);
  const read = READ_EQUIVALENT[on as Resource];
  return isMutatingPermission({ on, action }) && read !== undefined && !checker.can({ on, action: read });
};

const differences = (situation: string, asked: readonly string[]): string[] => {
  // One checker serves all questions, as asking the server leaves the situation as it was.
  const checker = screenChecker();
  return asked.flatMap((names) => {
    const screen = names.split(' ').every((name) => checker.can(permissionOf(name)));
    const answer = serverAllows(names);
    // Excuses one direction only. If a member may delete but not read, the screen's checker says
    // yes and the server no, which does no harm as the button is never shown. A server that allows
    // more than the screen is still reported.
    if (answer === false && isHidden(checker, names)) return [];
    return screen === answer ? [] : [`${situation}: ${names}: screen ${screen}, server ${answer}`];
  });
};

/**
 * Abilities that need no permission, or whose need is described by a `kind`, are left out. What
 * remains is both overridden and asked for, one by one.
 */
const registered = allAbilities.filter(({ on, action }) => {
  const needed = lookupSpec(on, action)?.permission;
  return needed && !('kind' in needed);
});
/**
 * Adds the keys with several permissions, which no single ability yields. The set drops names that
 * occur in both lists.
 */
const everything = [...new Set([...registered.map(permissionKey), ...Object.keys(samples)])];

// Some thousand uploads, each judged and taken back.
it('answers on the server as on the screen, for every role, override and action', () => {
  // Procedures change members and their rights: no device uploads them.
  const isUploaded = ({ on }: { on: string }) => !on.startsWith('team_member');
  // A newly registered permission to change something fails here until it has a sample under
  // exactly its own name; a key that joins it with others doesn't count. Reading rights may do
  // without, and are then asked for by name.
  const untried = registered.filter((ability) => isMutatingPermission(ability) && isUploaded(ability));
  expect(untried.map(permissionKey).filter((name) => !samples[name])).toEqual([]);

  const found = MEMBER_ROLES.flatMap((role) =>
    trying(() => {
      const membership = rows.read('user_organization_associations', memberId);
      rows.write('user_organization_associations', { ...membership, id: memberId, roles: JSON.stringify([role]) });
      // Both sides read the resolved rows, so a new role or override takes effect only after this.
      resolveRights(rows, userId, organizationId);

      const overridden = registered.map(permissionKey).flatMap((name) =>
        ['allow', 'deny'].flatMap((effect) =>
          trying(() => {
            rows.write('permission_overrides', { id: randomUUID(), ...own, ...permissionOf(name), effect });
            resolveRights(rows, userId, organizationId);
            // Asks again only what names the overridden permission, to keep the number of uploads
            // down. Splitting matters: a plain text search for `own_treatments.delete` would also
            // find `non_own_treatments.delete`.
            const touched = everything.filter((names) => names.split(' ').includes(name));
            return differences(`${role}, ${effect} ${name}`, touched);
          }),
        ),
      );
      // Needs no resolving: the lock isn't part of the stored rights, and both sides take it from
      // the clinic's row when asked.
      const locked = trying(() => {
        const organization = rows.read('organizations', organizationId);
        rows.write('organizations', { ...organization, id: organizationId, deletion_scheduled_for: now });
        return differences(`${role}, clinic due for deletion`, everything);
      });
      // The role by itself is compared here, after the overrides and the lock have been rolled
      // back.
      return [...differences(role, everything), ...overridden, ...locked];
    }),
  );
  expect(found).toEqual([]);
});

it.each(MEMBER_ROLES)('lets no %s raise their own rights', (role) => {
  trying(() => {
    const membership = { ...rows.read('user_organization_associations', memberId), id: memberId };
    rows.write('user_organization_associations', { ...membership, roles: JSON.stringify([role]) });
    // Gives the member a restriction to get rid of, so the attempts below can change, delete or
    // outdo an override that really exists.
    const denial = { ...own, on: 'insights', action: 'view', effect: 'deny' };
    const denied = randomUUID();
    rows.write('permission_overrides', { id: denied, ...denial });
    resolveRights(rows, userId, organizationId);
    // Taken after the denial was resolved, as the state that must outlast all attempts.
    const before = rightsOf(rows, userId, organizationId)?.checker.list();

    const grant = { ...own, resource: 'insights', action: 'view' };
    const resolved = rows.find('resolved_permissions', own)[0]?.id ?? '';
    // Covers the roles, the overrides and the resolved rows they lead to, as well as invitations
    // and the clinic itself. Handing the denial to the colleague is among them, since that would
    // lift it from the member just as deleting it would.
    const attempts: Write[] = [
      ['update', 'user_organization_associations', memberId, { roles: '["owner","admin"]' }],
      ['delete', 'user_organization_associations', memberId],
      ['insert', 'user_organization_associations', randomUUID(), { ...own, roles: '["owner","admin"]' }],
      ['insert', 'permission_overrides', randomUUID(), { ...denial, effect: 'allow' }],
      ['update', 'permission_overrides', denied, { effect: 'allow' }],
      ['update', 'permission_overrides', denied, { user_id: members.colleague.userId }],
      ['delete', 'permission_overrides', denied],
      ['insert', 'resolved_permissions', randomUUID(), grant],
      ['update', 'resolved_permissions', resolved, grant],
      ['insert', 'resolved_platform_permissions', randomUUID(), { user_id: userId, resource: 'users', action: 'ban' }],
      ['insert', 'user_organization_invites', randomUUID(), { ...clinic, roles: '["owner"]', invited_email: 'a@b.c' }],
      ['update', 'organizations', organizationId, { deletion_scheduled_for: now }],
    ];
    const device = makeDevice(() => server.services, userId);
    // Each attempt is sent alone, so that the refusal of one can't hide that another was accepted.
    // Those without any refusal are listed.
    expect(attempts.filter((attempt) => device.send(attempt).length === 0)).toEqual([]);
    // Refusals alone don't prove that nothing was written. The attempts share one transaction, so
    // a right gained by any of them would still show here.
    expect(rightsOf(rows, userId, organizationId)?.checker.list()).toEqual(before);
  });
});
