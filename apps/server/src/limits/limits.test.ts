import { afterEach, expect, it, vi } from 'vitest';
import { makePace } from './makePace.ts';
import { makeTurns, TooManyWaiting } from './makeTurns.ts';
import { networkOf } from './networkOf.ts';

afterEach(() => {
  vi.useRealTimers();
});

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

it('lets kinds of work and keys take turns, and drops what nobody waits for', async () => {
  const takeTurn = makeTurns(1, 4);
  const done: string[] = [];
  const ask = (name: string, key: string, kind?: string, signal?: AbortSignal) =>
    takeTurn(async () => void done.push(name), { key, kind, signal });
  const gone = new AbortController();
  const flood = [1, 2, 3, 4, 5].map((number) => ask(`flood ${number}`, 'flood', 'sign-in'));
  const refused = ask('flood 6', 'flood', 'sign-in');
  const others = [
    ask('a new account', 'sami', 'new account'),
    ask('another', 'rana', 'new account'),
    ask('a sign-in', 'hiba', 'sign-in'),
  ];
  const dropped = ask('left', 'huda', 'sign-in', gone.signal);
  gone.abort(new Error('left'));
  await expect(refused).rejects.toThrow(TooManyWaiting);
  await expect(dropped).rejects.toThrow('left');
  await Promise.all([...flood, ...others]);
  const first = ['flood 1', 'flood 2', 'a new account', 'a sign-in', 'another'];
  expect(done).toEqual([...first, 'flood 3', 'flood 4', 'flood 5']);
  const late = takeTurn(async () => void done.push('late'), { key: 'flood' });
  const waits = ask('first to wait', 'huda');
  await Promise.all([takeTurn(async () => void done.push('hurried'), { key: 'omar', isNext: true }), late, waits]);
  expect(done.slice(-3)).toEqual(['late', 'hurried', 'first to wait']);
  await ask('later', 'flood');
  expect(done.at(-1)).toBe('later');
});

it('gives tries back one by one, and keeps nobody waiting for a clock that was set back', () => {
  const pace = makePace(2, 60_000);
  const start = Date.now();
  const takeAfter = (minutes: number) => {
    vi.setSystemTime(start + minutes * 60_000);
    return pace.take('rana');
  };
  expect([0, 0, 0, 0.5, 1, 1].map(takeAfter)).toEqual([0, 0, 60, 30, 0, 60]);
  expect([-600, -599].map(takeAfter)).toEqual([60, 0]);
  expect([0, 0, 0].map(takeAfter)).toEqual([0, 0, 60]);
});
