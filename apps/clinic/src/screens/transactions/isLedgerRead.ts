import { observable } from '@legendapp/state';

/** Whether the rows of the ledger were read since the start: until then, other queries of this screen wait. */
export const isLedgerRead$ = observable(false);
