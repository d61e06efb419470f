import { expect, it } from 'vitest';
import { offeredServices } from './offeredServices';

const services = [
  { key: 'crown', archived: 0 },
  { key: 'filling', archived: null },
  { key: 'amalgam', archived: 1 },
];

it.each<[string, (string | null)[], string[] | undefined, string[]]>([
  ['what the clinic still does', [], undefined, ['crown', 'filling']],
  ['what is chosen, though the clinic gave it up', ['amalgam'], undefined, ['crown', 'filling', 'amalgam']],
  ['only what occurs', [], ['filling', 'amalgam'], ['filling']],
  ['what is chosen, though it occurs no more', ['crown', null], ['filling'], ['crown', 'filling']],
  ['nothing where nothing occurs', ['gone'], [], []],
])('offers %s', (_case, selected, allowed, offered) => {
  const keys = offeredServices(services, selected, allowed && new Set(allowed)).map(({ key }) => key);
  expect(keys).toEqual(offered);
});
