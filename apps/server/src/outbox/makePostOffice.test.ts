import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { MINUTE_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { oneTimeCodesOf } from '../auth/oneTimeCodes.ts';
import type { PublicSettings } from '../publicSettings.ts';
import { makeOperator } from '../test/makeOperator.ts';
import { startGateway } from '../test/startGateway.ts';
import { startMailServer } from '../test/startMailServer.ts';
import { makeApiClient, makeAuthClient, startTestServer, type TestServer } from '../test/startTestServer.ts';

let mailServer: Awaited<ReturnType<typeof startMailServer>>;
let gateway: Awaited<ReturnType<typeof startGateway>>;
let server: TestServer;
const reported = vi.spyOn(console, 'error').mockReturnValue();

const start = (settings: Partial<PublicSettings> = {}) =>
  startTestServer({
    publicly: {
      origin: 'http://localhost',
      smtpUrl: mailServer.url,
      mailFrom: 'clinic@mail.test',
      signUp: 'open',
      ...settings,
    },
  });
beforeAll(async () => {
  mailServer = await startMailServer();
  gateway = await startGateway();
  server = await start({ messagesUrl: gateway.url });
});
afterAll(async () => {
  await server.stop();
  await mailServer.stop();
  await gateway.stop();
  reported.mockRestore();
});

const anybody = () => makeAuthClient(server.url);
const codeIn = (text = '') => /\d{6}/.exec(text)?.[0] ?? '';
const waiting = () => server.services.store.sqlite.prepare('select message from waiting_messages').pluck().all();

it('signs in by a code that came by mail, and keeps the code nowhere', async () => {
  const email = 'rana@clinic.test';
  expect((await anybody().signInWithOtp({ email })).error).toBeNull();
  const mail = mailServer.find(email);
  expect(mail?.headers).toMatch(/^Subject: =\?UTF-8\?/m);
  expect(mail?.text.trim()).toContain('رمز الدخول إلى كورفيلان');
  const code = codeIn(mail?.text);
  for (const file of ['quorvelane.db', 'quorvelane.db-wal']) {
    expect(readFileSync(join(server.dataDir, file)).includes(code)).toBe(false);
  }
  expect((await anybody().verifyOtp({ type: 'email', email, token: code })).error).toBeNull();
});

it.each([
  [
    'refuses the address',
    'email_address_not_authorized',
    (bad: string[]) => (mailServer.behaviour.refuses = (to) => bad.includes(to)),
  ],
  [
    'answers too late',
    'email_send_failed',
    (bad: string[]) => (mailServer.behaviour.delays = (to) => (bad.includes(to) ? 12_000 : 0)),
  ],
])('says the same of every address when the mail server %s: no code was sent', async (_, code, misbehave) => {
  const emails = [(await server.makePerson()).email, `${crypto.randomUUID()}@clinic.test`];
  misbehave(emails);
  const answers = emails.flatMap((email) => [
    anybody().signInWithOtp({ email }),
    anybody().resetPasswordForEmail(email),
    anybody().signUp({ email, password: 'a long one, never used' }),
  ]);
  for (const { error } of await Promise.all(answers)) {
    expect(error).toMatchObject({ status: 422, code });
  }
  expect(emails.map(mailServer.find)).toEqual([undefined, undefined]);
  const { isAwaited } = oneTimeCodesOf(server.services.store);
  expect(emails.filter((email) => isAwaited('sign_in', email) || isAwaited('recovery', email))).toEqual([]);
});

it('counts no code against whoever waits for the end of an outage, but lets nobody try without end', async () => {
  const email = 'nour@clinic.test';
  const { auth } = await server.makePerson();
  const ask = [() => anybody().signInWithOtp({ email }), () => auth.updateUser({ email: 'new-nour@clinic.test' })];
  const askOften = async (times: number) => {
    const answers = [];
    for (let time = 0; time < times; time++) {
      answers.push((await Promise.all(ask.map((one) => one()))).map(({ error }) => error?.code));
    }
    return answers;
  };
  const both = (code?: string) => [code, code];
  await mailServer.leave();
  expect(await askOften(8)).toEqual(Array(8).fill(both('email_send_failed')));
  await mailServer.comeBack();
  expect(await askOften(1)).toEqual([both()]);

  await mailServer.leave();
  expect((await askOften(16)).at(-1)).toEqual(both('over_email_send_rate_limit'));
  await mailServer.comeBack();
  vi.setSystemTime(Date.now() + MINUTE_MS);
  expect(await askOften(1)).toEqual([both()]);
  vi.useRealTimers();

  // An address that the server refuses is no outage.
  mailServer.behaviour.refuses = () => true;
  expect((await askOften(6)).at(-1)).toEqual(both('over_email_send_rate_limit'));
  mailServer.behaviour.refuses = () => false;
});

it('keeps no change of address waiting for codes that were not sent', async () => {
  const { auth } = await server.makePerson();
  mailServer.behaviour.refuses = (to) => to === 'new@clinic.test';
  expect((await auth.updateUser({ email: 'new@clinic.test' })).error?.code).toBe('email_address_not_authorized');
  expect((await auth.getUser()).data.user?.new_email).toBeUndefined();
});

it('sends notices once the mail server is back, also after a restart', async () => {
  const { email, userId } = await server.makePerson();
  const { outbox, store } = server.services;
  await mailServer.leave();
  store.transaction(() => outbox.send({ channel: 'email', to: email, subject: 'تغيّر', text: `${userId} <b>x</b>` }));
  await vi.waitFor(() => expect(reported).toHaveBeenCalled());
  await server.pause();
  await mailServer.comeBack();
  await server.restart();
  expect(mailServer.find(email)).toBeUndefined();
  expect(waiting()).toHaveLength(1);

  server.services.store.sqlite.exec('update waiting_messages set next_try_at = 0');
  await server.restart();
  await vi.waitFor(() => expect(mailServer.find(email)?.html).toContain('&lt;b&gt;x&lt;/b&gt;'));
  await vi.waitFor(() => expect(waiting()).toEqual([]));
});

it('lets nobody write headers or further recipients into a mail', async () => {
  const { outbox } = server.services;
  const before = mailServer.mails.length;
  const subject = 'Hello\r\nBcc: other@clinic.test';
  await outbox.sendNow(() => outbox.send({ channel: 'email', to: 'one@clinic.test', subject, text: '.' }));
  expect(mailServer.find('one@clinic.test')?.headers).not.toMatch(/^Bcc/m);
  for (const to of ['one@clinic.test\r\nRCPT TO:<two@clinic.test>', 'one@clinic.test, two@clinic.test']) {
    await outbox.sendNow(() => outbox.send({ channel: 'email', to, subject: '', text: '' })).catch(() => {});
  }
  expect(mailServer.mails.slice(before + 1).map(({ to }) => to)).not.toContain('two@clinic.test');
});

it('sends codes to numbers by the gateway, as an approved text, and names its address nowhere', async () => {
  const phone = '+963944123456';
  expect((await anybody().signInWithOtp({ phone })).error).toBeNull();
  const { text, ...message } = gateway.messages.at(-1) ?? { text: '' };
  const code = codeIn(text);
  const template = { name: 'quorvelane_code', language: 'ar', values: { code } };
  expect(message).toMatchObject({ channel: 'whatsapp', to: phone, template });
  expect((await anybody().verifyOtp({ type: 'sms', phone, token: code })).error).toBeNull();

  gateway.answer = () => ({ status: 500 });
  expect((await anybody().signInWithOtp({ phone })).error?.code).toBe('sms_send_failed');
  expect(reported.mock.calls.flat().map(String).join()).toContain('answered 500');
  expect(JSON.stringify(reported.mock.calls)).not.toContain('very-secret');
});

it('says where numbers can’t be reached, however often somebody asks', async () => {
  const withoutGateway = await start();
  const auth = makeAuthClient(withoutGateway.url);
  const answers = [];
  for (let time = 0; time < 8; time++) answers.push((await auth.signInWithOtp({ phone: '+963944123457' })).error?.code);
  expect(new Set(answers)).toEqual(new Set(['phone_provider_disabled']));

  const { members, organizationId } = await withoutGateway.makeClinic({ rana: ['owner'] });
  const { api, auth: own } = members.rana;
  const enrolled = await own.mfa.enroll({ factorType: 'phone', phone: '+963944123457' });
  expect(enrolled.error?.code).toBe('phone_provider_disabled');
  const { phoneNumberId } = await api.organizationPhoneNumbers.upsert.mutate({
    organizationId,
    phone: '+963944123457',
  });
  await expect(
    api.organizationPhoneNumbers.sendVerificationCode.mutate({ organizationId, phoneNumberId }),
  ).rejects.toThrow('غير متاح حاليًا');
  const history = { organizationId, cursor: 0, pageSize: 1 };
  expect(await api.appointmentReminders.opsView.query(history)).toMatchObject({ isSending: false });

  const invite = {
    organizationId,
    role: 'assistant',
    metadata: null,
    name: 'هدى',
    title: 'dr',
    gender: 'female',
  } as const;
  const byPhone = { kind: 'known', phone: '+963944123459' } as const;
  const email = 'huda@clinic.test';
  await expect(api.invite.create.mutate({ ...invite, contact: byPhone })).rejects.toMatchObject({
    message: expect.stringContaining('يلزم بريد إلكتروني'),
    data: { isUserFacing: true },
  });
  await api.invite.create.mutate({ ...invite, contact: { ...byPhone, email } });

  const operator = await makeOperator(withoutGateway);
  const { users } = operator.api.platform;
  const number = { userId: members.rana.userId, phone: '+963944123460' };
  await expect(users.setPhone.mutate({ ...number, autoConfirm: false })).rejects.toThrow('لا يمكن لصاحب الرقم تأكيده');
  await users.setPhone.mutate({ ...number, autoConfirm: true });

  const { accounts } = withoutGateway.services;
  const account = await accounts.createAccount({ phone: '963944123458', confirmed: true });
  await auth.setSession(await accounts.startSession(account, 'otp'));
  const byNumber = makeApiClient(withoutGateway.url, auth);
  await expect(byNumber.account.requestDeletion.mutate()).rejects.toThrow('إضافة بريد إلكتروني إلى حسابك أولًا');
  await withoutGateway.stop();
});
