/*
 * Checks both directions between the filters in the address and the values of the chosen pills,
 * without drawing anything. The first table reads filters as pills, the second presses pills and
 * compares the resulting patch, and the last test takes names through the address and back.
 */
import { expect, it } from 'vitest';
import { readUrlValues, writeUrlValues } from '#/library/lists/urlState/urlValues';
import { type LabPageState, type LabTab, labPageParsers } from '../labPage';
import { labPatchFromSelection, selectionFromLabState } from './labPillSelection';

/**
 * The filters of an empty address. The cases only name what differs from it.
 */
const NONE = readUrlValues(labPageParsers, {});
const DOCTOR = '0a1b2c3d-0000-4000-8000-00000000000a';

/**
 * Presses pills as a user would: a shown value is switched off, any other is switched on. New
 * values go to the end, so the selection is in the order of the presses and not in that of the
 * options.
 */
const choose = (tab: LabTab, state: Partial<LabPageState>, ...pressed: string[]) => {
  const shown = selectionFromLabState({ ...NONE, ...state }, tab);
  const next = [
    ...shown.filter((value) => !pressed.includes(value)),
    ...pressed.filter((value) => !shown.includes(value)),
  ];
  return labPatchFromSelection(tab, shown, next);
};

// Filters of the other tab neither show nor count, which is why "reset" stays chosen in the second
// case. A null doctor is dropped. Patients have no pill value here, but they do count as a filter,
// so "reset" is gone and only "cur.all" is left.
it.each<[LabTab, Partial<LabPageState>, string[]]>([
  ['work-items', {}, ['reset', 'cur.all']],
  ['work-items', { xServices: ['تاج'], xCur: 'USD' }, ['reset', 'cur.all']],
  [
    'work-items',
    { wServices: ['تاج'], wDoctors: [null, DOCTOR], wStatus: ['completed'], wPay: ['unpaid'], wCur: 'EUR' },
    ['svc.تاج', `doc.${DOCTOR}`, 'status.completed', 'pay.unpaid', 'cur.EUR'],
  ],
  ['work-items', { wPatients: [DOCTOR] }, ['cur.all']],
  ['transactions', { wServices: ['تاج'], xCur: 'USD' }, ['cur.USD']],
])('shows in the tab "%s" the filters %j as chosen pills', (tab, state, selection) => {
  expect(selectionFromLabState({ ...NONE, ...state }, tab)).toEqual(selection);
});

const some: Partial<LabPageState> = { wServices: ['تاج'], wPay: ['overpaid'], wCur: 'USD', xServices: ['جسر'] };
/**
 * What a press on a service, doctor or status pill writes in the work tab: all four lists, with
 * null for the empty ones.
 */
const kept = { wServices: ['تاج'], wDoctors: null, wStatus: null, wPay: ['overpaid'] };

// A currency is patched alone, without the lists. Pressing "unpaid" after "overpaid" still gives
// the order of the options. For payments, doctors and statuses are ignored. A reset clears the
// x-keys and doesn't mention the w-keys in "some".
it.each<[string, LabTab, Partial<LabPageState>, string[], Partial<LabPageState>]>([
  ['a currency alone', 'work-items', some, ['cur.EUR'], { wCur: 'EUR' }],
  ['all currencies', 'work-items', some, ['cur.all'], { wCur: null }],
  ['no currency any more', 'transactions', { xCur: 'USD' }, ['cur.USD'], { xCur: null }],
  ['statuses in their order', 'work-items', some, ['pay.unpaid'], { ...kept, wPay: ['unpaid', 'overpaid'] } as object],
  ['the last one off', 'work-items', some, ['pay.overpaid'], { ...kept, wPay: null }],
  ['what payments have', 'transactions', {}, ['svc.تاج', 'doc.x', 'status.completed'], { xServices: ['تاج'] }],
  [
    'nothing',
    'transactions',
    some,
    ['reset'],
    { xPatients: null, xServices: null, xFrom: null, xTo: null, xCur: null },
  ],
])('turns a press into filters: %s', (_, tab, state, pressed, patch) => {
  expect(choose(tab, state, ...pressed)).toEqual(patch);
});

it('keeps names with commas in the address', () => {
  // A comma could be taken for the end of a name, and "~c" for an escaped character. Both must
  // come back unchanged.
  const wServices = ['تاج, زيركون', 'جسر ~c ~', 'تقويم'];
  const address = writeUrlValues(labPageParsers, { wServices }) as Record<string, string>;
  expect(readUrlValues(labPageParsers, address).wServices).toEqual(wServices);
});
