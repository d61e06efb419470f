const LOCAL_NAMES = ['localhost', '127.0.0.1', '[::1]'];

/** Whether clinics rely on the server with this address: a demonstration is called by `http:`. */
export const isPublic = (own: string): boolean => own.startsWith('https:');

/**
 * Whether an address, or an Origin header, is that of a page of ours. `own` is the server's origin. Where clinics
 * rely on it, only its own pages count.
 *
 * A demonstration answers all pages of this machine, as the application's development server has another port; also those
 * at the name by which the server was called (`host`), since an emulator doesn't reach it as "localhost".
 */
export const isOwnPage = (address: string, own: string, host?: string): boolean => {
  if (!URL.canParse(address)) return false;
  const page = new URL(address);
  if (page.protocol === 'https:' || isPublic(own)) return page.origin === own;
  return page.protocol === 'http:' && (LOCAL_NAMES.includes(page.hostname) || page.host === host);
};
