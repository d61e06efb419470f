import { UserFacingError } from './UserFacingError';

/** Its message is shown under the field of a name that is already taken. */
export class TakenNameError extends UserFacingError {
  override name = 'TakenNameError';
}
