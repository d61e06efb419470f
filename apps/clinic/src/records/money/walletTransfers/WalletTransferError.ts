/** Why a transfer can't be recorded as it was entered, in words for the user. */
export class WalletTransferError extends Error {
  override readonly name = 'WalletTransferError';
}
