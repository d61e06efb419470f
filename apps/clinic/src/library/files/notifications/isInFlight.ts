import { isParked } from '../transferRules';
import type { ListedTransfer } from '../vocabulary';
import { TransferErrorCode, type TransferKind, TransferStatus } from '../vocabulary';

const IN_FLIGHT: readonly TransferStatus[] = [TransferStatus.Processing, TransferStatus.Queued, TransferStatus.Skipped];

/** Still to come by itself, also when another device has to send the file first. What was cancelled is not. */
export const isInFlight = (transfer: ListedTransfer, kind: TransferKind) =>
  transfer.kind === kind &&
  !transfer.deadLettered &&
  IN_FLIGHT.includes(transfer.status) &&
  (!isParked(transfer) || transfer.errorCode === TransferErrorCode.AwaitingUpload);
