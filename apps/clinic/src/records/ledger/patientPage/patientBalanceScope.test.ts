/*
 * Runs addresses through the real parsers and checks which of their filters reach the balance.
 * Type and category never do in these cases, and on a treatment's page the period alone does.
 */
import { expect, it } from 'vitest';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { patientBalanceScope } from './patientBalanceScope';
import { patientTransactionsParsers } from './patientPageParsers';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';
/**
 * Local midnight of 5 March, as months count from 0. Built this way, it fits the parsed
 * `2026-03-05` in any time zone.
 */
const midnight = new Date(2026, 2, 5).toISOString();
const period = { startDate: midnight, endDate: null };

it.each<[Record<string, string>, string | null, object | null]>([
  [{}, null, null],
  [{ xType: 'income', xCategory: '__empty__' }, null, null],
  [{ xFrom: '2026-03-05' }, null, { treatmentTypeIds: null, treatmentStatuses: null, treatmentId: null, ...period }],
  [
    { xFrom: '2026-03-05', xServices: ID, xStatus: 'done', xTreatment: ID },
    null,
    { treatmentTypeIds: [ID], treatmentStatuses: ['done'], treatmentId: ID, ...period },
  ],
  [{ xFrom: '2026-03-05', xServices: ID, xTreatment: ID }, 'crown', period],
  [{ xStatus: 'done' }, 'crown', null],
])('the address %j, on the page of the treatment %s, filters the balance by %j', (address, treatmentId, filters) => {
  // Parameters missing from the address are read as null.
  const state = readUrlValues(patientTransactionsParsers, address);
  expect(patientBalanceScope(state, { patientId: 'rana', treatmentId })).toEqual({
    patientId: 'rana',
    treatmentId,
    filters,
  });
});
