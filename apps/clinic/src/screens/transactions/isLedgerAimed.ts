import { observable } from '@legendapp/state';
import { isLedgerRead$ } from './isLedgerRead';

/** Mounts `LedgerReader`: true from the first press on the tab of the clinic's money until the ledger is read. */
export const isLedgerAimed$ = observable(false);

export const aimAtLedger = () => isLedgerAimed$.set(!isLedgerRead$.peek());
