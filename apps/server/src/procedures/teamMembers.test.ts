import { type MemberRole, type PermissionKey, permissionOf } from '@quorvelane/domain/permissions';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { rightsOf } from '../rights/rightsOf.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange } from '../sync/applyChange.ts';
import { setMemberDisabled } from '../team/setMemberDisabled.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/** Rana and Nour own the clinic, Sami manages it, Lina is a doctor, and Huda and Omar help. */
const makeClinic = async () => {
  const { organizationId, members } = await server.makeClinic({
    rana: ['doctor', 'owner'],
    nour: ['owner'],
    sami: ['admin'],
    lina: ['doctor'],
    huda: ['assistant'],
    omar: ['assistant'],
  });
  const { rows, store } = server.services;
  const place = { organization_id: organizationId };
  const of = ({ api }: TestMember) => ({
    setRoles: ({ memberId }: TestMember, ...roles: string[]) =>
      api.teamMembers.setRoles.mutate({ organizationId, membershipId: memberId, roles: roles as MemberRole[] }),
    setDisabled: ({ memberId }: TestMember, disabled: boolean) =>
      api.teamMembers.setMemberDisabled.mutate({ organizationId, membershipId: memberId, disabled }),
    setRights: ({ userId }: TestMember, formValues: Record<string, Record<string, boolean>>) =>
      api.permissions.updateMemberOverrides.mutate({ organizationId, targetUserId: userId, formValues }),
  });
  const overridesOf = ({ userId }: TestMember) =>
    rows
      .find('permission_overrides', { ...place, user_id: userId })
      .map(({ on, action, effect }) => `${effect} ${on}.${action}`)
      .sort();
  return {
    organizationId,
    members,
    of,
    may: ({ userId }: TestMember, right: PermissionKey) => rightsOf(rows, userId, organizationId)?.may(right),
    overridesOf,
    override: ({ userId }: TestMember, effect: 'allow' | 'deny', ...rights: PermissionKey[]) => {
      for (const right of rights) {
        const row = { ...place, user_id: userId, ...permissionOf(right), effect };
        applyChange(server.services, null, { table: 'permission_overrides', id: stableId(userId, right), row });
      }
    },
    /** All that a refused call could have changed. */
    snapshot: () => [
      rows.find('user_organization_associations', place),
      rows.find('permission_overrides', place),
      rows.find('resolved_permissions', place),
      store.sqlite.prepare('select count(*) from audit_log').pluck().get(),
    ],
  };
};

it('changes roles, rights and the history together', async () => {
  const { organizationId, members, of, may } = await makeClinic();
  await of(members.rana).setRoles(members.huda, 'admin');
  await of(members.rana).setRoles(members.lina, 'admin', 'doctor');
  expect(may(members.huda, 'team_members.delete')).toBe(true);
  const { rows, store } = server.services;
  expect(rows.read('user_organization_associations', members.lina.memberId)?.roles).toBe('["doctor","admin"]');
  const history = store.sqlite.prepare('select count(*) from audit_log where organization_id = ?').pluck();
  expect(history.get(organizationId)).toBe(2);
  await of(members.rana).setRoles(members.huda, 'admin');
  expect(history.get(organizationId)).toBe(2);
  await of(members.rana).setRoles(members.sami, 'owner');
  // Its first answer was lost.
  await of(members.rana).setRoles(members.sami, 'owner');
  expect(history.get(organizationId)).toBe(3);
});

it('refuses what its sender may not do, and stores nothing of it', async () => {
  const { members, of, override, snapshot } = await makeClinic();
  const stranger = (await makeClinic()).members.huda;
  const { rana, nour, sami, lina, huda, omar } = members;
  // Trusted with permissions, but not with the money.
  override(sami, 'allow', 'team_member_permissions.write');
  override(sami, 'deny', 'insights.view', 'wallets.add');
  override(omar, 'deny', 'patients.view');
  await of(rana).setDisabled(omar, true);
  const before = snapshot();
  const role = (roleChangeReason: string) => ({ roleChangeReason });
  const rule = (code: string, more: object = {}) => ({ cause: [expect.objectContaining({ code, ...more })] });

  const refused: [name: string, call: () => Promise<unknown>, data: object][] = [
    ['an own role', () => of(rana).setRoles(rana, 'doctor'), role('CANNOT_EDIT_OWN_ROLES')],
    ["an owner's role", () => of(rana).setRoles(nour, 'admin'), role('CANNOT_DEMOTE_EXISTING_OWNER')],
    ['a role by a doctor', () => of(lina).setRoles(huda, 'admin'), role('TEAM_MEMBERS_READ_REQUIRED')],
    ['more than one has', () => of(sami).setRoles(huda, 'admin'), role('WRITER_LACKS_TARGET_PERMISSIONS')],
    ['no role', () => of(rana).setRoles(huda), role('WRITER_LACKS_TARGET_PERMISSIONS')],
    ['a role of who left', () => of(rana).setRoles(omar, 'admin'), role('MEMBER_INACTIVE')],
    ['a made-up role', () => of(rana).setRoles(huda, 'assistant', 'dean'), { code: 'BAD_REQUEST' }],
    ['roles that nobody has together', () => of(rana).setRoles(huda, 'admin', 'assistant'), { code: 'BAD_REQUEST' }],
    ["another clinic's member", () => of(rana).setRoles(stranger, 'admin'), { code: 'NOT_FOUND' }],
    ["closing to another clinic's member", () => of(rana).setDisabled(stranger, true), { code: 'NOT_FOUND' }],
    ['closing to oneself', () => of(rana).setDisabled(rana, true), { code: 'FORBIDDEN', isUserFacing: true }],
    ['closing to an owner', () => of(sami).setDisabled(nour, true), { code: 'FORBIDDEN', isUserFacing: true }],
    ['closing by a doctor', () => of(lina).setDisabled(huda, true), { code: 'FORBIDDEN' }],
    ['own rights', () => of(sami).setRights(sami, { insights: { view: true } }), rule('CANNOT_EDIT_SELF_PERMISSIONS')],
    ["an owner's rights", () => of(rana).setRights(nour, {}), rule('OWNER_CANNOT_HAVE_OVERRIDES')],
    ['rights by a doctor', () => of(lina).setRights(huda, {}), rule('TEAM_MEMBERS_READ_REQUIRED')],
    [
      'a right that one lacks',
      () => of(sami).setRights(huda, { insights: { view: true } }),
      rule('MUST_BE_LOCKED_OFF', { reason: 'DELEGATION_LIMIT_NOT_HELD' }),
    ],
    [
      'a right without what it needs',
      () => of(rana).setRights(huda, { chairs: { add: true, read: false } }),
      rule('MUTATION_REQUIRES_READ'),
    ],
    ['an unknown resource', () => of(rana).setRights(huda, { rockets: { launch: true } }), { code: 'BAD_REQUEST' }],
    ['an unknown action', () => of(rana).setRights(huda, { patients: { sell: true } }), { code: 'BAD_REQUEST' }],
    ["another clinic's rights", () => of(rana).setRights(stranger, {}), { code: 'NOT_FOUND' }],
  ];
  for (const [name, call, data] of refused) await expect(call(), name).rejects.toMatchObject({ data });
  expect(snapshot()).toEqual(before);
});

it('stores rights as differences from the role, and leaves alone what the sender did not name or may not switch', async () => {
  const { members, of, override, overridesOf, may } = await makeClinic();
  const { rana, nour, sami, huda } = members;
  override(sami, 'allow', 'team_member_permissions.write');
  override(sami, 'deny', 'patients.archive');

  await of(rana).setRights(huda, { patients: { view: true, archive: false }, insights: { view: true } });
  expect(overridesOf(huda)).toEqual(['allow insights.view', 'deny patients.archive']);
  // Another owner's form was opened before, and names what was touched there.
  await of(nour).setRights(huda, { patient_labels: { add: true } });
  // Sami can't switch what he lacks: his form shows it as withheld.
  await of(sami).setRights(huda, { patients: { archive: false, add: false }, insights: { view: false } });
  expect(overridesOf(huda)).toEqual(['allow patient_labels.add', 'deny patients.add', 'deny patients.archive']);
  expect(may(huda, 'patients.archive')).toBe(false);

  await of(rana).setRights(huda, { patients: { archive: true, add: true }, patient_labels: { add: false } });
  expect(overridesOf(huda)).toEqual([]);
});

it('splits a right to all of the clinic’s expenses when only own ones are withheld', async () => {
  const { members, of, override, overridesOf, may } = await makeClinic();
  const { rana, huda } = members;
  override(huda, 'allow', 'org_expenses.read');
  await of(rana).setRights(huda, { own_org_expenses: { read: false } });
  expect(overridesOf(huda)).toEqual(['allow non_own_org_expenses.read']);
  expect([may(huda, 'own_org_expenses.read'), may(huda, 'non_own_org_expenses.read')]).toEqual([false, true]);
});

it('withholds from a new role what depends on rights that are withheld from the member', async () => {
  const { members, of, override, overridesOf, may } = await makeClinic();
  const { rana, huda } = members;
  override(huda, 'deny', 'non_own_treatments.read_basic', 'non_own_treatments.add', 'non_own_treatments.edit');
  override(huda, 'deny', 'non_own_treatments.read_extra', 'non_own_treatments.edit_financials');
  await of(rana).setRoles(huda, 'admin');
  expect([may(huda, 'non_own_treatments.delete'), may(huda, 'own_treatments.delete')]).toEqual([false, true]);
  expect(overridesOf(huda)).toContain('deny non_own_treatments.delete');
  await of(rana).setRights(huda, { insights: { view: false } });
  expect(may(huda, 'insights.view')).toBe(false);
});

it('lets a new role delete only what the member may change, unless they were given that by itself', async () => {
  const { members, of, override, may } = await makeClinic();
  const { rana, huda } = members;
  override(huda, 'deny', 'own_transactions.write', 'own_appointments.edit');
  override(huda, 'allow', 'own_appointments.delete');
  await of(rana).setRoles(huda, 'admin');
  expect([may(huda, 'own_transactions.delete'), may(huda, 'own_appointments.delete')]).toEqual([false, true]);
});

it('disables and enables members, but never enables one with more rights than the sender has', async () => {
  const { members, of, override, may } = await makeClinic();
  const { rana, sami, huda } = members;
  await of(sami).setDisabled(huda, true);
  expect(may(huda, 'patients.view')).toBeUndefined();
  override(huda, 'allow', 'audit_logs.read');
  await expect(of(sami).setDisabled(huda, false)).rejects.toMatchObject({ data: { isUserFacing: true } });
  await of(rana).setDisabled(huda, false);
  expect(may(huda, 'patients.view')).toBe(true);
});

it('lets not even an operator disable the only owner of a clinic', async () => {
  const { members, of } = await makeClinic();
  const { rana, nour } = members;
  await of(rana).setDisabled(nour, true);
  const { services } = server;
  const last = services.rows.read('user_organization_associations', rana.memberId);
  if (!last) throw new Error('Rana is gone');
  expect(() => setMemberDisabled(services, { userId: 'operator' }, last, true)).toThrow('المالك الوحيد');
});

it('lets an owner name another one while the clinic is due for deletion', async () => {
  const { organizationId, members, of } = await makeClinic();
  const { rows, store } = server.services;
  const clinic = rows.read('organizations', organizationId);
  const deletion_scheduled_for = '2099-01-01T00:00:00.000Z';
  store.transaction(() => rows.write('organizations', { ...clinic, id: organizationId, deletion_scheduled_for }));
  await of(members.rana).setRoles(members.sami, 'owner');
  expect(rightsOf(rows, members.sami.userId, organizationId)?.roles).toEqual(['owner']);
  await expect(of(members.rana).setDisabled(members.huda, true)).rejects.toMatchObject({ data: { code: 'FORBIDDEN' } });
});

it('resolves the rights of all members anew when it starts with another table of roles', async () => {
  const { organizationId, members, may, override } = await makeClinic();
  const { rows, store } = server.services;
  const [outdated] = rows.find('resolved_permissions', {
    user_id: members.huda.userId,
    organization_id: organizationId,
    resource: 'patients',
    action: 'view',
  });
  store.transaction(() => {
    rows.remove('resolved_permissions', outdated?.id ?? '');
    store.replace('role_defaults', 'as in an earlier version');
  });
  // Nothing else of colleagues' treatments was an assistant's then.
  override(members.omar, 'deny', 'non_own_treatments.read_basic');
  expect(may(members.huda, 'patients.view')).toBe(false);
  await server.restart();
  const rightsNow = ({ userId }: TestMember) => rightsOf(server.services.rows, userId, organizationId);
  expect(rightsNow(members.huda)?.may('patients.view')).toBe(true);
  expect(rightsNow(members.omar)?.may('own_treatments.write')).toBe(true);
  expect(rightsNow(members.omar)?.may('non_own_treatments.edit')).toBe(false);
});
