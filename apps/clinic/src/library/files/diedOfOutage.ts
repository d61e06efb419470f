import { TransferErrorCode, TransferKind, type TransferRecord } from './vocabulary';

/**
 * Whether a transfer was given up only because the network was away. An upload also dies of a server that doesn't know
 * its file yet: the file's row waits for the network, too.
 */
export const diedOfOutage = ({
  kind,
  errorCode,
  deadLettered,
}: Pick<TransferRecord, 'kind' | 'errorCode'> & { deadLettered: boolean }): boolean =>
  deadLettered &&
  (errorCode === TransferErrorCode.Network ||
    (errorCode === TransferErrorCode.NotFound && kind === TransferKind.Upload));
