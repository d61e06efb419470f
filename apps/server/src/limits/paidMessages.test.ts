import { setTimeout } from 'node:timers/promises';
import { DAY_MS } from '@quorvelane/domain/durations';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { fetchPublicly, publicly } from '../test/fetchPublicly.ts';
import { startGateway } from '../test/startGateway.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let gateway: Awaited<ReturnType<typeof startGateway>>;
let server: TestServer;
const reported = vi.spyOn(console, 'error').mockReturnValue();

beforeAll(async () => {
  gateway = await startGateway();
  server = await startTestServer({ publicly: { ...publicly, signUp: 'open', messagesUrl: gateway.url } });
});
afterAll(async () => {
  await server.stop();
  await gateway.stop();
  reported.mockRestore();
});

/** Gives the code of a refusal, or else the status. */
const send = async (network: string, method: string, path: string, body: object, token = '') => {
  const response = await fetchPublicly(server, network)(`${publicly.origin}/auth/v1${path}`, {
    method,
    headers: { 'content-type': 'application/json', authorization: token && `Bearer ${token}` },
    body: JSON.stringify(body),
  });
  const { code } = (await response.json()) as { code?: string };
  return code ?? response.status;
};

const sentTo = (phone: string) => gateway.messages.filter(({ to }) => to === `+${phone}`).length;

const makeAccount = async (phone?: string) => {
  const { accounts } = server.services;
  const account = await accounts.createAccount({ email: `${crypto.randomUUID()}@clinic.test`, phone, confirmed: true });
  return { account, token: (await accounts.startSession(account, 'password')).access_token };
};

it('sends strangers, who may ask on any number of networks, 200 paid messages, and members theirs', async () => {
  const member = await makeAccount('963944000001');
  server.services.store.sqlite
    .prepare('update accounts set created_at = ? where id = ?')
    .run(new Date(Date.now() - 15 * DAY_MS).toISOString(), member.account.id);
  let number = 963_944_100_000;
  const ask = (network: string) => send(network, 'POST', '/otp', { phone: `+${++number}` });
  const add = (network: string, { token }: { token: string }) =>
    send(network, 'PUT', '/user', { phone: `+${++number}` }, token);

  const answers = await Promise.all(Array.from({ length: 70 }, () => ask('192.0.2.1')));
  expect(answers.filter((answer) => answer === 200)).toHaveLength(50);
  expect(gateway.messages).toHaveLength(50);

  for (let network = 2; network < 10; network++) {
    const own = await Promise.all([1, 2, 3].map(() => makeAccount()));
    await Promise.all(Array.from({ length: 20 }, () => ask(`192.0.2.${network}`)));
    await Promise.all(Array.from({ length: 30 }, (_, one) => add(`192.0.2.${network}`, own[one % 3] ?? member)));
  }
  expect(gateway.messages).toHaveLength(200);
  expect(reported.mock.calls.flat().filter((said) => String(said).includes('12 more an hour'))).toHaveLength(2);
  expect(await add('192.0.2.99', await makeAccount())).toBe('over_sms_send_rate_limit');

  // Also the owner of a clinic of this week.
  await makeAccount('963944000002');
  for (const phone of ['963944000001', '963944000002']) {
    expect(await send('192.0.2.99', 'POST', '/otp', { phone: `+${phone}` })).toBe('codes_run_short');
    await vi.waitFor(() => expect(sentTo(phone)).toBe(1));
  }
  expect(await add('192.0.2.99', member)).toBe(200);
  expect(gateway.messages).toHaveLength(203);

  const phones = Array.from({ length: 110 }, (_, index) => String(963_944_200_000 + index));
  for (const phone of phones) await makeAccount(phone);
  for (let time = 0; time < 10; time++) {
    await Promise.all(phones.map((phone) => send('192.0.2.99', 'POST', '/otp', { phone: `+${phone}` })));
  }
  await setTimeout(500);
  expect(gateway.messages).toHaveLength(1201);
  expect(reported.mock.calls.flat().filter((said) => String(said).includes('60 more an hour'))).toHaveLength(1);
});
