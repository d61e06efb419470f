/*
 * Checks how an invited person lists, answers and redeems invitations, against a started server.
 * The local `makeClinic` writes invitations straight into the store, so a test can give them any
 * expiry, status or code without going through the procedure that creates them. People then answer
 * through their own API clients, and the results are read from the rows, from `rightsOf` or from a
 * second call. All tests share one server and so also its limits per network.
 */
import { randomUUID } from 'node:crypto';
import { HOUR_MS } from '@quorvelane/domain/durations';
import type { StoredRow } from '@quorvelane/domain/tables';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { rightsOf } from '../rights/rightsOf.ts';
import { startTestServer, type TestPerson, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
afterAll(() => server.stop());

/**
 * Negative hours lie in the past: `inHours(-1)` is an hour ago, which is how the tests make
 * something expired.
 */
const inHours = (hours: number) => new Date(Date.now() + hours * HOUR_MS).toISOString();

const makeClinic = async () => {
  const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
  const { store, rows } = server.services;
  return {
    organizationId,
    rana: members.rana,
    // The values of the test are spread last and win over the defaults, which describe a pending
    // invitation from Rana to an assistant, without a contact, a code or an expiry.
    invite: (values: Partial<StoredRow<'user_organization_invites'>>) => {
      const id = randomUUID();
      const invite = { organization_id: organizationId, inviter_user_id: members.rana.userId, roles: '["assistant"]' };
      store.transaction(() =>
        rows.write('user_organization_invites', {
          ...invite,
          id,
          status: 'pending',
          created_at: inHours(-1),
          ...values,
        }),
      );
      return id;
    },
    disable: (user_id: string) => {
      // Disabling keeps the membership's row and stamps it, so the server can still tell a former
      // member from a stranger. The invitations that the member sent stay untouched here.
      const [membership] = rows.find('user_organization_associations', { user_id, organization_id: organizationId });
      if (!membership) throw new Error('No such member');
      store.transaction(() => rows.write('user_organization_associations', { ...membership, disabled_at: inHours(0) }));
    },
  };
};

const statusOf = (id: string) => server.services.rows.read('user_organization_invites', id)?.status;

it('lists open invitations to an address that the person has confirmed', async () => {
  const { invite, organizationId } = await makeClinic();
  const huda = await server.makePerson();
  // The space and the capitals must not keep the address from matching. Of the four invitations
  // this is the one listed: the others are expired, rejected or sent to somebody else.
  const id = invite({ invited_email: ` ${huda.email.toUpperCase()}`, expires_at: inHours(1) });
  invite({ invited_email: huda.email, expires_at: inHours(-1) });
  invite({ invited_email: huda.email, status: 'rejected' });
  invite({ invited_email: 'somebody@clinic.test' });
  const expected = [
    {
      id,
      organization_id: organizationId,
      organization_name: 'عيادة الاختبار',
      roles: ['assistant'],
      inviter_name: null,
    },
  ];
  expect(await huda.api.invite.listForMe.query()).toEqual(expected);

  const { sqlite } = server.services.store;
  // Done in SQL, behind the API, to take back the confirmation while the invitation stays open.
  // From then on it can be neither seen nor accepted.
  sqlite.prepare('update accounts set email_confirmed_at = null where id = ?').run(huda.userId);
  expect(await huda.api.invite.listForMe.query()).toEqual([]);
  await expect(huda.api.invite.respond.mutate({ inviteId: id, action: 'accept' })).rejects.toThrow('NOT_FOUND');
});

it('makes a member with the rights of the invitation, and closes the others of that clinic', async () => {
  const { invite, organizationId } = await makeClinic();
  const huda = await server.makePerson();
  const metadata = JSON.stringify({ formValues: { insights: { view: true }, patients: { add: false } } });
  const id = invite({ invited_email: huda.email, metadata });
  // The more generous invitation must not add its role: accepting one closes this one as rejected,
  // and the roles stay `['assistant']`.
  const other = invite({ invited_email: huda.email, roles: '["admin"]' });
  await huda.api.invite.respond.mutate({ inviteId: id, action: 'accept' });

  const rights = rightsOf(server.services.rows, huda.userId, organizationId);
  expect(rights?.roles).toEqual(['assistant']);
  // The form grants `insights.view` and takes `patients.add` away; `patients.view` isn't mentioned
  // in it and comes with the role.
  expect(['insights.view', 'patients.add', 'patients.view'].map((right) => rights?.may(right))).toEqual([
    true,
    false,
    true,
  ]);
  expect([id, other].map(statusOf)).toEqual(['accepted', 'rejected']);
  // The chosen permissions are cleared from the invitation once they have become the member's
  // rights.
  expect(server.services.rows.read('user_organization_invites', id)?.metadata).toBe('{}');
  expect(await huda.api.invite.listForMe.query()).toEqual([]);
});

it('names people as their first invitation does, whatever later ones say', async () => {
  const [first, second] = await Promise.all([makeClinic(), makeClinic()]);
  const huda = await server.makePerson();
  const join = (clinic: typeof first, values: object) =>
    huda.api.invite.respond.mutate({
      inviteId: clinic.invite({ invited_email: huda.email, ...values }),
      action: 'accept',
    });
  // The uneven spaces are part of the test: the name is trimmed and split into a first and a last
  // name.
  await join(first, { invited_name: ' هدى  المصري ', invited_gender: 'female', invited_title: 'dr' });
  // Sent after the first has been accepted, since the order of acceptance decides whose details
  // are kept.
  await join(second, { invited_name: 'أخرى', invited_gender: 'male' });
  expect(await huda.api.profile.get.query()).toEqual({
    firstName: 'هدى',
    lastName: 'المصري',
    gender: 'female',
    title: 'dr',
  });
});

it('lets nobody answer an invitation of somebody else, or otherwise than before', async () => {
  const { invite, organizationId } = await makeClinic();
  const [huda, stranger] = await Promise.all([server.makePerson(), server.makePerson()]);
  const inviteId = invite({ invited_email: huda.email });
  for (const action of ['accept', 'reject'] as const) {
    await expect(stranger.api.invite.respond.mutate({ inviteId, action })).rejects.toThrow('NOT_FOUND');
  }
  await huda.api.invite.respond.mutate({ inviteId, action: 'reject' });
  // Its first answer was lost.
  await huda.api.invite.respond.mutate({ inviteId, action: 'reject' });
  // A repeated rejection is answered from the stored status, so the contact has to be checked
  // there too; otherwise a stranger would learn that the invitation exists.
  await expect(stranger.api.invite.respond.mutate({ inviteId, action: 'reject' })).rejects.toThrow('NOT_FOUND');
  await expect(huda.api.invite.respond.mutate({ inviteId, action: 'accept' })).rejects.toThrow('NOT_FOUND');
  expect(rightsOf(server.services.rows, huda.userId, organizationId)).toBeUndefined();
});

it('takes an acceptance again from who has joined by it, but not from who has left since', async () => {
  const { invite, disable, organizationId } = await makeClinic();
  const huda = await server.makePerson();
  const acceptance = { inviteId: invite({ invited_email: huda.email }), action: 'accept' } as const;
  await huda.api.invite.respond.mutate(acceptance);
  // The invitation is no longer open by now. The call succeeds because an active membership names
  // this invitation, and it must not add a second one.
  await huda.api.invite.respond.mutate(acceptance);
  const { rows } = server.services;
  const membership = { user_id: huda.userId, organization_id: organizationId };
  expect(rows.find('user_organization_associations', membership)).toHaveLength(1);
  // A disabled membership no longer counts as having joined, so the repeated call falls through to
  // the search among open invitations and finds nothing.
  disable(huda.userId);
  await expect(huda.api.invite.respond.mutate(acceptance)).rejects.toThrow('NOT_FOUND');
});

it('says why somebody can no longer join', async () => {
  const { invite, disable, rana } = await makeClinic();
  const [huda, sami] = await Promise.all([server.makePerson(), server.makePerson()]);
  await huda.api.invite.respond.mutate({ inviteId: invite({ invited_email: huda.email }), action: 'accept' });
  disable(huda.userId);
  // Unlike the accepted one above, this invitation is open and is found, so the refusal comes from
  // joining and can name its reason.
  const again = { inviteId: invite({ invited_email: huda.email }), action: 'accept' } as const;
  await expect(huda.api.invite.respond.mutate(again)).rejects.toMatchObject({
    data: { code: 'CONFLICT', inviteReason: 'membership_disabled' },
  });
  // The invitation is made after Rana is disabled and is still pending, so acceptance itself has
  // to check on the inviter.
  disable(rana.userId);
  const late = { inviteId: invite({ invited_email: sami.email }), action: 'accept' } as const;
  await expect(sami.api.invite.respond.mutate(late)).rejects.toMatchObject({
    data: { code: 'CONFLICT', inviteReason: 'inviter_left' },
  });
});

it('lets one person join by a code, who may send it again', async () => {
  const { invite, organizationId } = await makeClinic();
  const [huda, sami] = await Promise.all([server.makePerson(), server.makePerson()]);
  invite({ code: '11112222', code_expires_at: inHours(2) });
  invite({ code: '33334444', code_expires_at: inHours(-1) });
  const joined = { organizationId, organizationName: 'عيادة الاختبار', alreadyMember: false };
  // Arabic digits and the hyphen are normalized to 11112222 before the code is looked up.
  expect(await huda.api.invite.redeemCode.mutate({ code: '١١١١-٢٢٢٢' })).toEqual(joined);
  expect(await huda.api.invite.redeemCode.mutate({ code: '11112222' })).toEqual({ ...joined, alreadyMember: true });
  // The first code is used up by Huda, the second has expired and the third is too short. All
  // three get the same answer, which tells Sami nothing about them.
  for (const code of ['11112222', '33334444', '1']) {
    await expect(sami.api.invite.redeemCode.mutate({ code })).rejects.toThrow('NOT_FOUND');
  }
});

it('limits how many codes a person may try', async () => {
  const { api } = await server.makePerson();
  // Wrong codes are refused too, hence the catch. Ten of them use up the account's allowance, and
  // the eleventh try is told how long to wait.
  for (let tries = 0; tries < 10; tries++) await api.invite.redeemCode.mutate({ code: '00000000' }).catch(() => {});
  await expect(api.invite.redeemCode.mutate({ code: '00000000' })).rejects.toMatchObject({
    data: { code: 'TOO_MANY_REQUESTS', retryAfterSeconds: expect.any(Number) },
  });
});

it('lets forty colleagues join by their codes from one address, and no number of accounts guess on from there', async () => {
  const { invite, organizationId } = await makeClinic();
  const answerTo = async ({ api }: TestPerson, code: string) =>
    api.invite.redeemCode.mutate({ code }).then(
      (joined) => joined.organizationId,
      ({ data }) => data.code,
    );
  const people = await Promise.all(Array.from({ length: 40 }, () => server.makePerson()));
  // Each person mistypes once and then sends the right code twice. The wrong try counts against
  // the account's own three first tries and the right ones are given back, so forty people take
  // nothing from the network's allowance.
  const joined = people.map(async (person, index) => {
    const code = String(50_000_000 + index);
    invite({ code, code_expires_at: inHours(2) });
    return [await answerTo(person, '00000000'), await answerTo(person, code), await answerTo(person, code)];
  });
  for (const answers of await Promise.all(joined))
    expect(answers).toEqual(['NOT_FOUND', organizationId, organizationId]);

  // Nine tries stay below the ten of an account, so what stops the guessing is the network's
  // limit: 20 × 3 = 60 first tries and 60 of the network make 120 of the 180.
  const guessers = await Promise.all(Array.from({ length: 20 }, () => server.makePerson()));
  const guesses = await Promise.all(
    guessers.flatMap((guesser) => Array.from({ length: 9 }, () => answerTo(guesser, '00000000'))),
  );
  expect(guesses.filter((answer) => answer === 'NOT_FOUND').length).toBeLessThan(121);
  invite({ code: '55556666', code_expires_at: inHours(2) });
  // The network's allowance is spent, yet a new account has three first tries of its own. The
  // right code comes as the third, the last that can still pass.
  const colleague = await server.makePerson();
  const answers = [];
  // One after the other, because the order of the tries is what is tested.
  for (const code of ['55556665', '55566666', '55556666']) answers.push(await answerTo(colleague, code));
  expect(answers).toEqual(['NOT_FOUND', 'NOT_FOUND', organizationId]);
});

it('says how to address the person', async () => {
  const { api, userId } = await server.makePerson();
  expect(await api.profile.get.query()).toEqual({ firstName: null, lastName: null, gender: null, title: null });
  const { rows, store } = server.services;
  const [profile] = rows.find('user_profiles', { user_id: userId });
  // The stored short form `f` is told to the client as `female`.
  store.transaction(() => rows.write('user_profiles', { id: '', ...profile, first_name: 'هدى', gender: 'f' }));
  expect(await api.profile.get.query()).toMatchObject({ firstName: 'هدى', gender: 'female' });
});
