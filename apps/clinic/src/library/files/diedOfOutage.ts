import { TransferErrorCode, TransferKind, type TransferRecord, TransferStatus } from './vocabulary';

/**
 * Whether all attempts at a transfer failed only because the network, the server or its storage was away: it is retried
 * by itself. So is an upload whose file the server doesn't know: the file's row waits to be uploaded, too.
 */
export const diedOfOutage = ({
  kind,
  status,
  errorCode,
}: Pick<TransferRecord, 'kind' | 'status' | 'errorCode'>): boolean =>
  status === TransferStatus.Failed &&
  (errorCode === TransferErrorCode.Network ||
    (errorCode === TransferErrorCode.NotFound && kind === TransferKind.Upload));
