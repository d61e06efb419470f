/*
 * Checks the way from the address to the list's filters and back. The table covers reading and the
 * question whether a filter is active; the last test covers the patch that is written to the
 * address.
 */
import { expect, it } from 'vitest';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { patientTransactionsParsers } from './patientPageParsers';
import {
  hasPatientTransactionsFilters,
  patientTransactionsFilterKeys,
  patientTransactionsFilterState,
  patientTransactionsUrlPatch,
} from './patientTransactionsFilters';

const ID = '0a1b2c3d-0000-4000-8000-00000000000a';
/**
 * Local midnight, since a date in the address means the day where the user is; month 2 is March.
 */
const midnight = new Date(2026, 2, 5).toISOString();

// `transfer` alone leaves no type and counts as no filter, but next to `income` just `income`
// stays. In the last row the crown's page overrules the status and treatment in the address, so
// nothing is active.
it.each<[Record<string, string>, string | null, object, boolean]>([
  [{}, null, { transactionTypes: null }, false],
  [{ xType: 'transfer' }, null, { transactionTypes: null }, false],
  [{ xType: 'transfer,income' }, null, { transactionTypes: ['income'] }, true],
  [{ xCategory: '__empty__', xFrom: '2026-03-05' }, null, { expenseCategoryIds: [null], startDate: midnight }, true],
  [{ xStatus: 'done', xTreatment: ID }, null, { treatmentStatuses: ['done'], treatmentId: ID }, true],
  [{ xStatus: 'done', xTreatment: ID }, 'crown', { treatmentStatuses: null, treatmentId: 'crown' }, false],
])(
  'the address %j, on the page of the treatment %s, filters the transactions by %j',
  (address, treatmentId, filters, has) => {
    const state = readUrlValues(patientTransactionsParsers, address);
    const read = patientTransactionsFilterState(state, { patientId: 'rana', treatmentId });
    expect(read).toMatchObject({ patientProfileIds: ['rana'], walletKeys: null, ...filters });
    expect(hasPatientTransactionsFilters(state, { treatmentId })).toBe(has);
  },
);

it('keeps the parameters that a treatment’s page does not offer', () => {
  const state = readUrlValues(patientTransactionsParsers, { xType: 'income', xServices: ID });
  const filters = patientTransactionsFilterState(state, { patientId: 'rana', treatmentId: null });
  // An emptied selection becomes null, and the services stay as they were.
  expect(patientTransactionsUrlPatch({ ...filters, transactionTypes: [] }, { treatmentId: null })).toMatchObject({
    xType: null,
    xServices: [ID],
  });
  // The patch must have exactly the keys that the page offers, in the same order.
  expect(Object.keys(patientTransactionsUrlPatch(filters, { treatmentId: 'crown' }))).toEqual(
    patientTransactionsFilterKeys({ treatmentId: 'crown' }),
  );
});
