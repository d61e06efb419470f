import { expect, it } from 'vitest';
import { type DoctorOffer, offeredDoctors } from './offeredDoctors';

type Doctor = { id: string };
const doctors: Doctor[] = [{ id: 'adam' }, { id: 'rana' }, { id: 'zain' }];

it.each<[string, DoctorOffer<Doctor>, string[]]>([
  ['puts one first, the others as they were', { prioritizedMemberId: 'zain' }, ['zain', 'adam', 'rana']],
  [
    'leaves one out, though it should come first',
    { excludeMembershipId: 'rana', prioritizedMemberId: 'rana' },
    ['adam', 'zain'],
  ],
  [
    'puts those last against whom something speaks',
    { noteOf: ({ id }) => (id === 'adam' ? 'غياب' : undefined) },
    ['rana', 'zain', 'adam'],
  ],
  ['offers only those who may be given the record', { isOffered: ({ id }) => id !== 'adam' }, ['rana', 'zain']],
])('%s', (_case, offer, expected) => {
  expect(offeredDoctors(doctors, offer).map(({ id }) => id)).toEqual(expected);
});
