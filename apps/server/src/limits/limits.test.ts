import { expect, it } from 'vitest';
import { makeTurns } from './makeTurns.ts';
import { networkOf } from './networkOf.ts';

it.each([
  ['192.0.2.7', '192.0.2.7'],
  ['::ffff:192.0.2.7', '192.0.2.7'],
  ['2001:db8:1:2:aaaa:bbbb:cccc:dddd', '2001:db8:1:2'],
  ['2001:db8:1:2::7', '2001:db8:1:2'],
  ['2001:db8::7', '2001:db8:0:0'],
  ['::1', '0:0:0:0'],
])('counts %s as the network %s', (address, network) => {
  expect(networkOf(address)).toBe(network);
});

it('lets keys take turns, and urgent work go first', async () => {
  const takeTurn = makeTurns(1);
  const done: string[] = [];
  const ask = (name: string, key: string, isFirst = false) =>
    takeTurn(async () => void done.push(name), { key, isFirst });
  await Promise.all([
    ...[1, 2, 3, 4].map((number) => ask(`flood ${number}`, 'flood')),
    ask('a new password', 'sami'),
    ask('a sign-in', 'rana', true),
  ]);
  expect(done).toEqual(['flood 1', 'a sign-in', 'flood 2', 'a new password', 'flood 3', 'flood 4']);
});
