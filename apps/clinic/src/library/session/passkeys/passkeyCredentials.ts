/*
 * Asks the device for a passkey credential and turns failures into a `UserFacingError`. Both
 * exported functions pass their call to `requestCredential`, which logs a failure under the name
 * of the step, so callers receive a credential or an exception, but never null.
 */
import { passkeys } from '#/device/passkeys';
import { createLogger } from '#/library/logging/createLogger';
import { UserFacingError } from '#/utils/UserFacingError';
import { getLocalizedPasskeyError } from './getLocalizedPasskeyError';

const logger = createLogger('PasskeysCredentialNative');

type GetOptions = Parameters<typeof passkeys.get>[0];
type CreateOptions = Parameters<typeof passkeys.create>[0];

/**
 * `run` is a function, not a promise, so that an error thrown before any promise exists is caught
 * and translated too.
 */
const requestCredential = async <Credential>(
  step: string,
  cancelled: string,
  run: () => Promise<Credential | null>,
) => {
  let credential: Credential | null;
  try {
    credential = await run();
  } catch (error) {
    logger.error(step, error);
    throw new UserFacingError(getLocalizedPasskeyError(error));
  }
  // A closed sheet can arrive as null without an error, so it needs its own text.
  if (!credential) {
    logger.error(step, cancelled);
    throw new UserFacingError(cancelled);
  }
  return credential;
};

export const performGetCredential = (options: GetOptions) =>
  requestCredential('performGetCredential', 'تم إلغاء عملية مفتاح المرور', () => passkeys.get(options));

/** Creates a passkey. Any kind of authenticator may store it, whatever the service would prefer. */
export const performCreateCredential = ({ authenticatorSelection, ...options }: CreateOptions) => {
  // `{ authenticatorAttachment: 'platform', residentKey: 'required' }` becomes `{ residentKey:
  // 'required' }`. Without a selection, none is sent.
  const { authenticatorAttachment: _, ...selection } = authenticatorSelection ?? {};
  return requestCredential('performCreateCredential', 'تم إلغاء عملية تسجيل مفتاح المرور', () =>
    passkeys.create({ ...options, ...(authenticatorSelection && { authenticatorSelection: selection }) }),
  );
};
