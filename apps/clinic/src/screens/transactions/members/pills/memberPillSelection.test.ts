/*
 * Checks both directions between the page state and the chosen pills, without rendering anything.
 * `press` plays a whole round: it derives the selection from a state, toggles one pill in it and
 * returns the resulting patch.
 */
import { expect, it } from 'vitest';
import { readUrlValues } from '#/library/lists/urlState/urlValues';
import { type MemberPageState, type MemberTab, memberPageParsers } from '../memberPage';
import { memberPatchFromSelection, selectionFromMemberState } from './memberPillSelection';

const NONE = readUrlValues(memberPageParsers, {});

const press = (tab: MemberTab, state: Partial<MemberPageState>, pill: string) => {
  const shown = selectionFromMemberState({ ...NONE, ...state }, tab);
  // Adds the pill at the end, so the order of presses can differ from the order expected in the
  // patch.
  const next = shown.includes(pill) ? shown.filter((value) => value !== pill) : [...shown, pill];
  return memberPatchFromSelection(tab, shown, next);
};

// The toggle for unpaid amounts leaves "reset" chosen, as it is no filter. A date has no value of
// its own here, yet it takes "reset" away. Filters of the other tab don't show.
it.each<[MemberTab, Partial<MemberPageState>, string[]]>([
  ['treatments', { unrealized: true, xCur: 'USD' }, ['reset', 'unrealized', 'cur.all']],
  ['treatments', { tStatus: ['done'], tPay: ['unpaid'], tCur: 'EUR' }, ['status.done', 'pay.unpaid', 'cur.EUR']],
  ['transactions', { unrealized: true, tStatus: ['done'] }, ['reset', 'cur.all']],
  ['transactions', { xFrom: new Date(2026, 0, 1) }, ['cur.all']],
])('shows in the tab "%s" the filters %j as chosen pills', (tab, state, selection) => {
  expect(selectionFromMemberState({ ...NONE, ...state }, tab)).toEqual(selection);
});

const some: Partial<MemberPageState> = { unrealized: true, tStatus: ['done'], tPay: ['overpaid'], tCur: 'USD' };

// In the first case the selection holds "pay.overpaid" before "pay.unpaid", but the patch lists
// unpaid first, in the order of the known statuses. An emptied list becomes null. The last case
// leaves `unrealized` and `xCur` out of the patch, so both survive a reset.
it.each<[string, MemberTab, Partial<MemberPageState>, string, Partial<MemberPageState>]>([
  ['statuses in their order', 'treatments', some, 'pay.unpaid', { tStatus: ['done'], tPay: ['unpaid', 'overpaid'] }],
  ['the last one off', 'treatments', { tPay: ['unpaid'] }, 'pay.unpaid', { tStatus: null, tPay: null }],
  ['shares without unpaid amounts, which is no filter', 'treatments', some, 'unrealized', { unrealized: false }],
  ['another currency', 'treatments', some, 'cur.EUR', { tCur: 'EUR' }],
  ['no currency any more', 'transactions', { xCur: 'USD' }, 'cur.USD', { xCur: null }],
  [
    'nothing, and leaves the shares and the other tab',
    'treatments',
    { ...some, xCur: 'USD' },
    'reset',
    { tPatients: null, tTypes: null, tStatus: null, tPay: null, tFrom: null, tTo: null, tCur: null },
  ],
])('turns a press into filters: %s', (_, tab, state, pill, patch) => {
  expect(press(tab, state, pill)).toEqual(patch);
});
