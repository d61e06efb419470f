/*
 * Checks the translation of old lab links as pairs of an old query and the expected tab and
 * filters.
 */
import { expect, it } from 'vitest';
import { translateLegacyLabQuery } from './translateLegacyLabQuery';

/**
 * Mixed case on purpose: the id must be accepted in either case and passed on unchanged.
 */
const PATIENT = '3F2504E0-4f89-41d3-9a0c-0305e82c3301';

// The two Februaries cover a leap year, ending on the 29th, and a common one. An unknown status,
// tab, patient or month is dropped without an error, and of a repeated `status` only the first
// value counts.
it.each<[Parameters<typeof translateLegacyLabQuery>[0], ReturnType<typeof translateLegacyLabQuery>]>([
  [
    { status: 'sent_to_lab,foo', patient: PATIENT },
    { tab: 'work-items', params: { wStatus: 'sent_to_lab', wPatients: PATIENT } },
  ],
  [{ month: '2024-02' }, { tab: 'transactions', params: { xFrom: '2024-02-01', xTo: '2024-02-29' } }],
  [{ month: '2023-02' }, { tab: 'transactions', params: { xFrom: '2023-02-01', xTo: '2023-02-28' } }],
  [{ patient: PATIENT }, { tab: null, params: { xPatients: PATIENT } }],
  [
    { tab: 'work-items', patient: PATIENT },
    { tab: 'work-items', params: { wPatients: PATIENT } },
  ],
  [
    { status: 'completed', month: '2025-01' },
    { tab: 'work-items', params: { wStatus: 'completed', xFrom: '2025-01-01', xTo: '2025-01-31' } },
  ],
  [
    { tab: 'elsewhere', patient: '123', month: '2024-2' },
    { tab: null, params: {} },
  ],
  [
    { wCur: 'USD', status: ['completed', 'sent_to_lab'] },
    { tab: 'work-items', params: { wCur: 'USD', wStatus: 'completed' } },
  ],
])('translates the old query %j', (query, expected) => {
  expect(translateLegacyLabQuery(query)).toEqual(expected);
});
