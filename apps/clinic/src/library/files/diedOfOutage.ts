import { TransferErrorCode, TransferKind, type TransferRecord, TransferStatus } from './vocabulary';

/**
 * Whether all attempts at a transfer failed only because the network, the server or its storage was away: it is tried
 * again by itself. An upload also dies of a server that doesn't know its file yet: the file's row waits, too.
 */
export const diedOfOutage = ({
  kind,
  status,
  errorCode,
}: Pick<TransferRecord, 'kind' | 'status' | 'errorCode'>): boolean =>
  status === TransferStatus.Failed &&
  (errorCode === TransferErrorCode.Network ||
    (errorCode === TransferErrorCode.NotFound && kind === TransferKind.Upload));
