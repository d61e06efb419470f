import { serviceDomain } from '#/library/environment/environment';
import { parseUrl } from '#/utils/parseUrl';

const SCHEMES = new Set(['http:', 'https:', 'mailto:', 'tel:']);
/** Links of these schemes open an application of the device, and name no host. */
const HOSTLESS = new Set(['mailto:', 'tel:']);
const TRUSTED_DOMAINS = [serviceDomain('net'), serviceDomain('sy')];

/** Invisible characters, which can disguise an address. */
const isHidden = (character: string) => {
  const code = character.charCodeAt(0);
  return code < 0x20 || code === 0x7f || (code >= 0x200b && code <= 0x200d) || code === 0xfeff;
};

/** The address without invisible characters; null if it isn't safe to open. */
export const safeLinkUrl = (text: string): string | null => {
  const url = [...text]
    .filter((character) => !isHidden(character))
    .join('')
    .trim();
  const parsed = url.startsWith('//') ? undefined : parseUrl(url);
  if (!parsed) return null;
  const { protocol, username, password } = parsed;
  return SCHEMES.has(protocol) && !username && !password ? url : null;
};

type LinkClass = { url: string; kind: 'trusted' | 'external'; host: string };

/** Where a link that others have written leads, and whether to ask before opening it; null if it is unsafe. */
export const classifyLinkUrl = (text: string): LinkClass | null => {
  const url = safeLinkUrl(text);
  if (url === null) return null;
  const { protocol, hostname } = new URL(url);
  if (HOSTLESS.has(protocol)) return { url, kind: 'trusted', host: '' };
  const host = hostname.replace(/\.$/, '');
  const isOurs = TRUSTED_DOMAINS.some((domain) => host === domain || host.endsWith(`.${domain}`));
  return { url, kind: isOurs && protocol === 'https:' ? 'trusted' : 'external', host };
};
