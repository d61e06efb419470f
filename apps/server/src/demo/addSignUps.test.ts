/*
 * Runs addSignUps twice and reads the queue as an operator would, through the API. It shows that
 * the accounts get there by being scored and that a second start adds none.
 */
import { afterAll, expect, it } from 'vitest';
import { makeOperator } from '../test/makeOperator.ts';
import { startTestServer } from '../test/startTestServer.ts';
import { addSignUps } from './addSignUps.ts';

const server = await startTestServer();
afterAll(() => server.stop());

it('puts the five made-up accounts into the queue, once, and none of the dentists', async () => {
  const operator = await makeOperator(server);
  for (const _ of ['a first start', 'a second one']) await addSignUps(server.services, new Date());
  const { data } = await operator.api.platform.signupReviews.list.query({ status: 'pending' });
  // Exactly five entries, all from one mail domain; any other account in the queue would fail
  // this.
  expect(data.map(({ email }) => email?.split('@')[1])).toEqual(Array(5).fill('quickpost.test'));
  expect(new Set(data.map(({ band }) => band))).toEqual(new Set(['high', 'elevated']));
  const card = await operator.api.platform.signupReviews.get.query({ userId: data[0]?.userId ?? '' });
  expect(card).toMatchObject({ trigger: 't1', status: 'pending', organizationName: data[0]?.organizationName });
  // The other four of the five count as related to the first.
  expect(card.siblings).toHaveLength(4);
  expect(server.services.outbox.list()).toEqual([]);
});
