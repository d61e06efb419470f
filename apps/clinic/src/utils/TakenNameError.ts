import { UserFacingError } from './UserFacingError';

/** Stands under the field of a name that something else has already. */
export class TakenNameError extends UserFacingError {
  override name = 'TakenNameError';
}
