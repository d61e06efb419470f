import { UserFacingError } from '#/utils/UserFacingError';

/** Why a transfer can't be recorded as it was entered, in words for the user. */
export class WalletTransferError extends UserFacingError {
  override readonly name = 'WalletTransferError';
}
