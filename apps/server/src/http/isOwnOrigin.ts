const LOCAL_NAMES = ['localhost', '127.0.0.1', '[::1]'];

/** Whether a name, as in `URL.hostname`, is this machine's. */
export const isLocalName = (name: string): boolean => LOCAL_NAMES.includes(name);

/**
 * Whether an Origin header names a page of this machine: of the server itself, at the name that it was called by, or
 * of another port, as the application's development server has.
 */
export const isOwnOrigin = (origin: string, host: string | undefined): boolean => {
  if (!URL.canParse(origin)) return false;
  const page = new URL(origin);
  return page.host === host || isLocalName(page.hostname);
};
