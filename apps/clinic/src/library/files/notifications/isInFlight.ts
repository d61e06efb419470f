import { isParked } from '../transferRules';
import { type ListedTransfer, TransferErrorCode, type TransferKind, TransferStatus } from '../vocabulary';

const IN_FLIGHT: readonly TransferStatus[] = [TransferStatus.Processing, TransferStatus.Queued, TransferStatus.Skipped];

/** Whether a transfer is running, or will run by itself, perhaps once another device has uploaded the file. */
export const isInFlight = (transfer: ListedTransfer, kind: TransferKind) =>
  transfer.kind === kind &&
  !transfer.deadLettered &&
  IN_FLIGHT.includes(transfer.status) &&
  (!isParked(transfer) || transfer.errorCode === TransferErrorCode.AwaitingUpload);
