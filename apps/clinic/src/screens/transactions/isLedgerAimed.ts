import { observable } from '@legendapp/state';
import { isLedgerRead$ } from './isLedgerRead';

/** Whether somebody is just pressing the tab of the clinic's money, for the first time since the start. */
export const isLedgerAimed$ = observable(false);

export const aimAtLedger = () => isLedgerAimed$.set(!isLedgerRead$.peek());
