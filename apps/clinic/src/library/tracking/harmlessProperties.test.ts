/*
 * Checks by example which event properties pass `harmlessProperties` and which are dropped.
 */
import { expect, it } from 'vitest';
import { harmlessProperties } from './harmlessProperties';

const patientId = '7d3f5a52-3c0e-4b52-9d1f-6a8f0f6f2c11';

it('lets numbers, yes and no, ids and words of the code through', () => {
  const usage = {
    patientId,
    phoneCount: 2,
    hasDigits: false,
    list: 'lab_work_items',
    sortKey: 'created_at',
    color: '#2563a8',
  };
  expect(harmlessProperties('list:sorted', usage)).toEqual(usage);
  // `name` passes only because the event begins with "perf:".
  expect(harmlessProperties('perf:slow_query', { name: 'patients:page' })).toEqual({ name: 'patients:page' });
});

// Cases fail by their key (`search`, `note`), by a value that isn't shaped like a word under an
// allowed key (`list`), or as an object or array.
it.each([
  { name: 'سامر' },
  { name: 'Samer' },
  { first_name: 'samer' },
  { phone: '+963944123456' },
  { list: '0944123456' },
  { list: 'Samer Halabi' },
  { search: 'samer' },
  { note: 'allergic' },
  { url: `/patients/${patientId}?search=samer` },
  { list: `/patients?search=samer` },
  { patient: { id: patientId, name: 'samer' } },
  { phones: ['0944123456'] },
])('keeps %o on the device', (properties) => {
  expect(harmlessProperties('patient:created', properties)).toEqual({});
});
