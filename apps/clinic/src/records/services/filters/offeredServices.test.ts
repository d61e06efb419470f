/*
 * Checks which keys offeredServices keeps, in input order, for several selections and limits over
 * one fixed list.
 */
import { expect, it } from 'vitest';
import { offeredServices } from './offeredServices';

const services = [
  { key: 'crown', archived: 0, is_hidden: 0 },
  { key: 'filling', archived: null, is_hidden: 0 },
  { key: 'amalgam', archived: 1, is_hidden: 0 },
  { key: 'shared', archived: null, is_hidden: 1 },
];

// Each row holds a name, the selected ids, the allowed ids and the expected keys. Undefined sets
// no limit, whereas an empty list becomes an empty set that admits only selected services.
it.each<[string, (string | null)[], string[] | undefined, string[]]>([
  ['the services that are not archived', [], undefined, ['crown', 'filling']],
  ['a selected service, even if it is archived', ['amalgam'], undefined, ['crown', 'filling', 'amalgam']],
  ['a selected service, even if it is hidden', ['shared'], undefined, ['crown', 'filling', 'shared']],
  ['only allowed services', [], ['filling', 'amalgam'], ['filling']],
  ['a selected service, even if it is not allowed', ['crown', null], ['filling'], ['crown', 'filling']],
  ['nothing if nothing is allowed', ['gone'], [], []],
])('offers %s', (_case, selected, allowed, offered) => {
  const keys = offeredServices(services, selected, allowed && new Set(allowed)).map(({ key }) => key);
  expect(keys).toEqual(offered);
});
