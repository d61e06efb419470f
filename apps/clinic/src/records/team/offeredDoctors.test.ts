/*
 * Runs `offeredDoctors` on the same three doctors with a different offer in each case, and
 * compares the ids in their order.
 */
import { expect, it } from 'vitest';
import { type DoctorOffer, offeredDoctors } from './offeredDoctors';

type Doctor = { id: string };
/**
 * The sort is stable, so doctors of equal rank must keep this order: with "zain" first, "adam"
 * still comes before "rana".
 */
const doctors: Doctor[] = [{ id: 'adam' }, { id: 'rana' }, { id: 'zain' }];

it.each<[string, DoctorOffer<Doctor>, string[]]>([
  ['lists the prioritized doctor first', { prioritizedMemberId: 'zain' }, ['zain', 'adam', 'rana']],
  [
    'leaves out the excluded doctor, even if prioritized',
    { excludeMembershipId: 'rana', prioritizedMemberId: 'rana' },
    ['adam', 'zain'],
  ],
  [
    'lists doctors with a note last',
    { noteOf: ({ id }) => (id === 'adam' ? 'غياب' : undefined) },
    ['rana', 'zain', 'adam'],
  ],
  ['offers only those to whom the record may be assigned', { isOffered: ({ id }) => id !== 'adam' }, ['rana', 'zain']],
])('%s', (_case, offer, expected) => {
  expect(offeredDoctors(doctors, offer).map(({ id }) => id)).toEqual(expected);
});
