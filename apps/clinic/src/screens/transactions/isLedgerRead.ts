import { observable } from '@legendapp/state';

/** Whether the rows of the ledger were read since the start: until then, nothing beside it may keep the database busy. */
export const isLedgerRead$ = observable(false);
