/**
 * An error whose message is a sentence for the user, shown as it stands. All other errors count as technical, whatever
 * language they quote.
 */
export class UserFacingError extends Error {
  override name = 'UserFacingError';
}
