import { expect, it } from 'vitest';
import { offeredServices } from './offeredServices';

const services = [
  { key: 'crown', archived: 0 },
  { key: 'filling', archived: null },
  { key: 'amalgam', archived: 1 },
];

it.each<[string, (string | null)[], string[] | undefined, string[]]>([
  ['the services that are not archived', [], undefined, ['crown', 'filling']],
  ['a selected service, even if it is archived', ['amalgam'], undefined, ['crown', 'filling', 'amalgam']],
  ['only allowed services', [], ['filling', 'amalgam'], ['filling']],
  ['a selected service, even if it is not allowed', ['crown', null], ['filling'], ['crown', 'filling']],
  ['nothing if nothing is allowed', ['gone'], [], []],
])('offers %s', (_case, selected, allowed, offered) => {
  const keys = offeredServices(services, selected, allowed && new Set(allowed)).map(({ key }) => key);
  expect(keys).toEqual(offered);
});
