/*
 * Follows invitations from the side of those who send them: creating, editing, reading and
 * renewing codes, deleting, and what becomes of them when a sender loses rights. `makeClinic` sets
 * up an owner, an admin and an assistant, each with calls bound to that clinic, and helpers that
 * change their rights directly in the store. Tests act through the API, then compare the answer
 * with the stored invitation or let a new person try to join. One server serves them all, so each
 * test makes a clinic of its own.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { parseInviteMetadata } from '@quorvelane/domain/teamPolicies';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { closeLapsedInvites } from '../invites/closeLapsedInvites.ts';
import { rightsOf } from '../rights/rightsOf.ts';
import { applyChange } from '../sync/applyChange.ts';
import { startTestServer, type TestMember, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * Spread first into each request, so a test can still put its own `metadata` over the null.
 */
const person = { metadata: null, name: 'هدى المصري', title: 'dr', gender: 'female' } as const;
const byCode = { kind: 'code' } as const;
const byEmail = (email: string) => ({ kind: 'known', email }) as const;
/**
 * Used with `toMatchObject`, which ignores further fields: a refusal expected without a reason
 * also matches one that has a reason.
 */
const refusal = (code: string, inviteReason?: string) => ({ data: { code, ...(inviteReason && { inviteReason }) } });

const readInvite = (id: string) => {
  const invite = server.services.rows.read('user_organization_invites', id);
  if (!invite) throw new Error('No such invitation');
  return invite;
};
/**
 * A change carries the whole row, so the present one is read first and the new values are laid
 * over it.
 */
const changeInvite = (id: string, values: Partial<StoredRow<'user_organization_invites'>>) =>
  applyChange(server.services, null, {
    table: 'user_organization_invites',
    id,
    row: { ...readInvite(id), ...values },
  });
/**
 * Moves the expiry an hour into the past and leaves the status pending, as when time has simply
 * run out.
 */
const expire = (id: string) => changeInvite(id, { expires_at: new Date(Date.now() - HOUR_MS).toISOString() });

/** Rana owns the clinic, Sami manages it, and Omar is an assistant who may do what a test grants. */
const makeClinic = async () => {
  const { organizationId, members } = await server.makeClinic({
    rana: ['owner'],
    sami: ['admin'],
    omar: ['assistant'],
  });
  const { rana, sami, omar } = members;
  // Binds a person's calls to this clinic's id. An invitation of another clinic passed to them is
  // therefore asked for under the wrong clinic, which a test below relies on.
  const clinicOf = ({ api }: TestPerson) => ({
    create: (
      contact: Parameters<typeof api.invite.create.mutate>[0]['contact'],
      role: 'admin' | 'assistant' = 'assistant',
    ) => api.invite.create.mutate({ ...person, organizationId, role, contact }).then(({ id }) => id),
    update: (inviteId: string, changes: object) =>
      api.invite.updateDetails.mutate({ organizationId, inviteId, ...changes }),
    readCode: (inviteId: string) => api.invite.readCode.query({ organizationId, inviteId }),
    renewCode: (inviteId: string) => api.invite.regenerateCode.mutate({ organizationId, inviteId }),
    delete: (inviteId: string) => api.invite.delete.mutate({ organizationId, inviteId }),
  });
  const change = (member: TestMember, values: Partial<StoredRow<'user_organization_associations'>>) => {
    const { rows, store } = server.services;
    const row = { ...rows.read('user_organization_associations', member.memberId), ...values };
    store.transaction(() => {
      // The membership has to change first, because the closing that follows judges invitations by
      // the rights the member has left. One transaction keeps both together.
      applyChange(server.services, null, { table: 'user_organization_associations', id: member.memberId, row });
      closeLapsedInvites(server.services, null, { organizationId, userId: member.userId });
    });
  };
  return {
    organizationId,
    members,
    rana: clinicOf(rana),
    sami: clinicOf(sami),
    omar: clinicOf(omar),
    grant: (member: TestMember, ...permissions: string[]) => {
      for (const [index, permission] of permissions.entries()) {
        // `team_members.add` becomes `on: 'team_members'` and `action: 'add'`.
        const [on, action] = permission.split('.');
        const row = { organization_id: organizationId, user_id: member.userId, on, action, effect: 'allow' } as const;
        // The id is made of member, position and `on`. A second call with the same `on` at the
        // same position would address the same row, so give a member's permissions in one call.
        applyChange(server.services, null, {
          table: 'permission_overrides',
          id: `${member.memberId}${index}${on}`,
          row,
        });
      }
    },
    disable: (member: TestMember) => change(member, { disabled_at: new Date().toISOString() }),
    setRole: (member: TestMember, role: string) => change(member, { roles: JSON.stringify([role]) }),
  };
};

it('brings a colleague into the clinic by a code, with exactly the rights that were chosen', async () => {
  const { organizationId, members } = await makeClinic();
  // `spaceships` is no known permission and must be dropped before the invitation is stored, while
  // the other two are kept.
  const formValues = { insights: { view: true }, patients: { add: false }, spaceships: { fly: true } };
  const { id } = await members.rana.api.invite.create.mutate({
    ...person,
    organizationId,
    role: 'assistant',
    metadata: { formValues },
    contact: byCode,
  });
  const { expires_at, metadata } = readInvite(id);
  // 30 days are 720 hours. Rounding to hours absorbs the moments that pass between the call and
  // the check.
  expect(Math.round((Date.parse(expires_at ?? '') - Date.now()) / HOUR_MS)).toBe(30 * 24);
  expect(metadata).not.toContain('spaceships');

  const { code, codeExpiresAt } = await members.rana.api.invite.readCode.query({ organizationId, inviteId: id });
  expect(code).toMatch(/^\d{8}$/);
  // The code lives for two hours, far shorter than the invitation it belongs to.
  expect(Math.round((Date.parse(codeExpiresAt ?? '') - Date.now()) / HOUR_MS)).toBe(2);

  const huda = await server.makePerson();
  await huda.api.invite.redeemCode.mutate({ code: code ?? '' });
  const rights = rightsOf(server.services.rows, huda.userId, organizationId);
  expect(['insights.view', 'patients.add', 'patients.view'].map((right) => rights?.may(right))).toEqual([
    true,
    false,
    true,
  ]);
  // Once somebody has joined, reading the code still succeeds but yields nulls in place of the
  // used code.
  await expect(members.rana.api.invite.readCode.query({ organizationId, inviteId: id })).resolves.toEqual({
    code: null,
    codeExpiresAt: null,
  });
});

it('finds the invited person by an address or number, however it was typed', async () => {
  const { rana } = await makeClinic();
  const huda = await server.makePerson();
  // Stored in the international form that the server compares. The number typed below in Arabic
  // digits, with spaces and a leading 0, has to become the same 963944777888.
  server.services.accounts.setContact(huda.userId, { phone: '963944777888' });
  const id = await rana.create({ kind: 'known', phone: '٠٩٤٤ ٧٧٧ ٨٨٨' });
  expect(readInvite(id)).toMatchObject({ invited_phone: '963944777888', code: null, code_expires_at: null });
  expect(await huda.api.invite.listForMe.query()).toMatchObject([{ id }]);

  // Deleted so that the list can hold one invitation alone; `toMatchObject` also compares the
  // length of an array.
  await rana.delete(id);
  const other = await rana.create(byEmail(` ${huda.email.toUpperCase()} `));
  expect(await huda.api.invite.listForMe.query()).toMatchObject([{ id: other }]);
});

it('says what is wrong with a contact', async () => {
  const { rana, disable, members } = await makeClinic();
  const code = await rana.create(byCode);
  // Carries both contacts, so that each can be found as a duplicate on its own. `0944 111 222` and
  // `+963944111222` are the same number once normalized.
  await rana.create({ kind: 'known', email: 'lama@clinic.test', phone: '+963944111222' });
  // Omar is still on record as a member, which is why his address gets a reason other than Sami's.
  disable(members.omar);
  const { sami, omar } = members;
  server.services.accounts.setContact(sami.userId, { phone: '963944333444' });

  const cases = [
    [{ kind: 'known', email: ' ' }, 'BAD_REQUEST', 'missing_contact'],
    [byEmail('lama@clinic'), 'BAD_REQUEST', 'invalid_email'],
    [{ kind: 'known', phone: '0944' }, 'UNPROCESSABLE_CONTENT', 'invalid_phone'],
    [byEmail('Lama@clinic.test'), 'CONFLICT', 'duplicate_contact'],
    [{ kind: 'known', phone: '0944 111 222' }, 'CONFLICT', 'duplicate_contact'],
    [byEmail(sami.email), 'CONFLICT', 'member_email'],
    [{ kind: 'known', phone: '0944333444' }, 'CONFLICT', 'member_phone'],
    [byEmail(omar.email), 'CONFLICT', 'member_disabled_email'],
  ] as const;
  // The reason is also the message of the assertion, so a failure names the case it belongs to.
  for (const [contact, status, reason] of cases) {
    await expect(rana.create(contact), reason).rejects.toMatchObject(refusal(status, reason));
  }
  // An invitation is either for a code or for known contacts, and editing can't turn the one into
  // the other.
  await expect(rana.update(code, { email: 'new@clinic.test' })).rejects.toMatchObject(
    refusal('BAD_REQUEST', 'code_invite_contact'),
  );
});

it('lets a new invitation take the place of an expired one to the same person', async () => {
  const { rana } = await makeClinic();
  const former = await rana.create(byEmail('reem@clinic.test'));
  expire(former);
  // Until it is replaced, the invitation is still pending and the refusal says `expired`. After
  // the replacement its status is rejected, and the same edit is refused as `answered`.
  await expect(rana.update(former, { name: 'ريم' })).rejects.toMatchObject(refusal('BAD_REQUEST', 'expired'));
  await rana.create(byEmail('reem@clinic.test'));
  const { status, metadata } = readInvite(former);
  // The reason is kept in the metadata, which tells this closing apart from a rejection by the
  // invited person.
  expect([status, parseInviteMetadata(metadata).closedReason]).toEqual(['rejected', 'expired_replaced']);
  await expect(rana.update(former, { name: 'ريم' })).rejects.toMatchObject(refusal('BAD_REQUEST', 'answered'));
});

it('lets nobody invite to more than they have, or see the code of such an invitation', async () => {
  const { omar, grant, members, organizationId } = await makeClinic();
  await expect(omar.create(byCode)).rejects.toMatchObject(refusal('FORBIDDEN'));
  // Being allowed to add members is enough to invite an assistant, yet it doesn't raise what Omar
  // may hand out: the role of admin and `insights.view` are both beyond him.
  grant(members.omar, 'team_members.read', 'team_members.add');
  const own = await omar.create(byCode);
  expect((await omar.readCode(own)).code).toMatch(/^\d{8}$/);
  await expect(omar.create(byCode, 'admin')).rejects.toMatchObject(refusal('FORBIDDEN'));
  const request = { ...person, organizationId, role: 'assistant', contact: byCode } as const;
  const metadata = { formValues: { insights: { view: true } } };
  await expect(members.omar.api.invite.create.mutate({ ...request, metadata })).rejects.toMatchObject(
    refusal('FORBIDDEN'),
  );
  // Even the owner can't invite another owner.
  await expect(members.rana.api.invite.create.mutate({ ...request, role: 'owner' })).rejects.toMatchObject(
    refusal('FORBIDDEN'),
  );

  const { id } = await members.rana.api.invite.create.mutate({ ...request, metadata });
  // Whoever knows the code can join by it or pass it on, so Omar must not see or renew one that
  // gives `insights.view`, which he lacks.
  for (const attempt of [omar.readCode, omar.renewCode]) {
    await expect(attempt(id)).rejects.toMatchObject(refusal('FORBIDDEN'));
  }
  // Refused although it would only take a permission away, whereas the change of a name next to it
  // is allowed.
  await expect(omar.update(id, { metadata: { formValues: {} } })).rejects.toMatchObject(refusal('FORBIDDEN'));
  expect(await omar.update(id, { name: 'هدى' })).toEqual({ codeRotated: false });
});

it('says which rules the chosen permissions break', async () => {
  const { members, organizationId } = await makeClinic();
  const request = { ...person, organizationId, role: 'assistant', contact: byCode } as const;
  // Takes away the right to see patients and leaves the rest of the role as it is, a combination
  // the rules forbid. The answer lists the broken rules in `cause`.
  const metadata = { formValues: { patients: { view: false } } };
  await expect(members.rana.api.invite.create.mutate({ ...request, metadata })).rejects.toMatchObject({
    data: {
      code: 'BAD_REQUEST',
      cause: expect.arrayContaining([expect.objectContaining({ code: expect.any(String) })]),
    },
  });
});

it('keeps invitations from the owners of other clinics', async () => {
  const [{ rana }, elsewhere] = [await makeClinic(), await makeClinic()];
  const id = await rana.create(byCode);
  await expect(elsewhere.rana.readCode(id)).rejects.toMatchObject(refusal('NOT_FOUND'));
  // Deleting answers alike whether or not there was something to delete, so the row has to be read
  // to see that it is still there.
  await elsewhere.rana.delete(id);
  expect(readInvite(id).status).toBe('pending');
});

it('removes contacts and codes of an invitation that is edited to give more than who set them may give', async () => {
  const { rana, omar, grant, members } = await makeClinic();
  grant(members.omar, 'team_members.read', 'team_members.add');
  const metadata = { formValues: { insights: { view: true } } };

  // Omar sets the address and Rana the number. When the invitation then gains `insights.view`, the
  // address goes, because Omar couldn't have given that right to whoever is behind it; Rana's
  // number stays.
  const toFriend = await omar.create(byEmail('friend@clinic.test'));
  expect(await rana.update(toFriend, { phone: '0944555666' })).toEqual({ codeRotated: false });
  expect(await rana.update(toFriend, { metadata })).toEqual({
    contactsCleared: ['email'],
    contactsClearedBecause: { email: 'setter_lacks_rights' },
    codeRotated: false,
  });
  expect(readInvite(toFriend)).toMatchObject({ invited_email: null, invited_phone: '963944555666' });
  await rana.update(toFriend, { email: 'colleague@clinic.test' });
  // By now both contacts were set by Rana, who has the rights, so changing the permissions again
  // clears neither.
  expect(await rana.update(toFriend, { metadata: { formValues: {} } })).toEqual({ codeRotated: false });

  const shared = await rana.create(byCode);
  // By reading the code Omar could have passed it on. The widened invitation gets a new one, so
  // that the code he knows doesn't give more than he may.
  const { code } = await omar.readCode(shared);
  const known = await rana.update(shared, { metadata });
  expect(known).toEqual({ contactsCleared: [], contactsClearedBecause: {}, codeRotated: true });
  expect((await rana.readCode(shared)).code).not.toBe(code);

  // Nobody but Rana had to do with this code, so widening the invitation leaves it valid.
  const own = await rana.create(byCode);
  expect(await rana.update(own, { metadata })).toMatchObject({ codeRotated: false });
});

it('replaces a code, but only so many times', async () => {
  const { rana } = await makeClinic();
  const id = await rana.create(byCode);
  const first = await rana.readCode(id);
  const renewed = await rana.renewCode(id);
  expect(renewed.code).not.toBe(first.code);
  // Renewing answers with the stored code and its expiry, in the same form as reading does.
  expect(await rana.readCode(id)).toEqual(renewed);
  const { api } = await server.makePerson();
  await expect(api.invite.redeemCode.mutate({ code: first.code ?? '' })).rejects.toMatchObject(refusal('NOT_FOUND'));

  // Nine more after the one above make ten renewals, and the eleventh is refused.
  for (let renewals = 1; renewals < 10; renewals++) await rana.renewCode(id);
  await expect(rana.renewCode(id)).rejects.toMatchObject({
    data: { code: 'TOO_MANY_REQUESTS', retryAfterSeconds: expect.any(Number) },
  });
});

it('makes no code for an invitation to an address', async () => {
  const { rana } = await makeClinic();
  const id = await rana.create(byEmail('reem@clinic.test'));
  await expect(rana.renewCode(id)).rejects.toMatchObject(refusal('BAD_REQUEST'));
});

it('deletes invitations, but not the one by which somebody has joined', async () => {
  const { rana } = await makeClinic();
  const id = await rana.create(byCode);
  const { code } = await rana.readCode(id);
  await (await server.makePerson()).api.invite.redeemCode.mutate({ code: code ?? '' });
  // The refusal keeps the row of an accepted invitation in place, to which the membership refers
  // by `joined_using_invite_id`.
  await expect(rana.delete(id)).rejects.toMatchObject(refusal('CONFLICT', 'answered'));
  const open = await rana.create(byCode);
  await rana.delete(open);
  // The second deletion finds nothing and still succeeds, so a client can send it again.
  await rana.delete(open);
  expect(server.services.rows.read('user_organization_invites', open)).toBeUndefined();
});

it('closes the invitations of a member who loses rights, so that none of them gives those back', async () => {
  const { rana, sami, grant, setRole, members, organizationId } = await makeClinic();
  grant(members.sami, 'team_member_permissions.write');
  const countOf = ({ userId }: TestMember) =>
    members.rana.api.invite.pendingCountForMember.query({ organizationId, userId });
  const friend = await server.makePerson();
  const toFriend = await sami.create(byEmail(friend.email), 'admin');
  const toColleague = await sami.create(byEmail('colleague@clinic.test'));
  const widened = await rana.create(byEmail('widened@clinic.test'));
  // Rana sent this invitation, but the added permission comes from Sami. It therefore depends on
  // his rights too, and is later closed as `authorizer_left` and not as `inviter_left`.
  await sami.update(widened, { metadata: { formValues: { insights: { view: true } } } });
  const ranas = await rana.create(byCode, 'admin');
  // Sami has merely read this code. The invitation isn't counted among his three: it survives his
  // loss of rights, but with another code.
  const { code } = await sami.readCode(ranas);
  expect(await countOf(members.sami)).toEqual({ count: 3 });

  // `setRole` also closes lapsed invitations, so the effects can be checked at once.
  setRole(members.sami, 'assistant');
  const closedReasonOf = (id: string) => parseInviteMetadata(readInvite(id).metadata).closedReason;
  expect([toFriend, toColleague, widened].map(closedReasonOf)).toEqual([
    'inviter_left',
    'inviter_left',
    'authorizer_left',
  ]);
  expect(await friend.api.invite.listForMe.query()).toEqual([]);
  await expect(friend.api.invite.redeemCode.mutate({ code: code ?? '' })).rejects.toMatchObject(refusal('NOT_FOUND'));
  expect((await rana.readCode(ranas)).code).not.toBe(code);
  expect(await countOf(members.sami)).toEqual({ count: 0 });

  // Also one that was not closed in time.
  changeInvite(toFriend, { status: 'pending', metadata: null });
  // The row was put back to pending and its reason removed, as if the closing had not happened.
  // Acceptance must check the inviter's rights for itself and not rely on the status.
  await expect(friend.api.invite.respond.mutate({ inviteId: toFriend, action: 'accept' })).rejects.toMatchObject(
    refusal('CONFLICT', 'inviter_left'),
  );
});

it('still invites to a clinic that is due for deletion', async () => {
  const { rana, organizationId } = await makeClinic();
  const { rows, store } = server.services;
  const clinic = rows.read('organizations', organizationId);
  const deletion_scheduled_for = new Date(Date.now() + HOUR_MS).toISOString();
  // The deletion lies an hour ahead. Until then the clinic works as usual, for inviting as well as
  // for joining.
  store.transaction(() => rows.write('organizations', { ...clinic, id: organizationId, deletion_scheduled_for }));
  const { code } = await rana.readCode(await rana.create(byCode, 'admin'));
  const { api } = await server.makePerson();
  // `alreadyMember: false` means that this call made the membership.
  expect(await api.invite.redeemCode.mutate({ code: code ?? '' })).toMatchObject({ alreadyMember: false });
});
