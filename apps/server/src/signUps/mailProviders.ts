import { withParents } from './domainOf.ts';

/**
 * Mail providers that can't be blocked. People everywhere have their address there: one operator's mistake would keep
 * most of them out. Behind privaterelay.appleid.com is whoever signs in with Apple and hides their address.
 */
const providers: ReadonlySet<string> = new Set([
  'gmail.com',
  'googlemail.com',
  'outlook.com',
  'outlook.fr',
  'outlook.de',
  'outlook.sa',
  'hotmail.com',
  'hotmail.co.uk',
  'hotmail.fr',
  'hotmail.de',
  'live.com',
  'live.co.uk',
  'live.fr',
  'live.se',
  'msn.com',
  'yahoo.com',
  'yahoo.co.uk',
  'yahoo.fr',
  'yahoo.de',
  'ymail.com',
  'rocketmail.com',
  'icloud.com',
  'me.com',
  'mac.com',
  'privaterelay.appleid.com',
  'aol.com',
  'proton.me',
  'protonmail.com',
  'pm.me',
  'gmx.com',
  'gmx.net',
  'gmx.de',
  'web.de',
  't-online.de',
  'mail.com',
  'zoho.com',
  'zohomail.com',
  'fastmail.com',
  'tuta.com',
  'tutanota.com',
  'hey.com',
  'yandex.com',
  'yandex.ru',
  'ya.ru',
  'mail.ru',
  'bk.ru',
  'inbox.ru',
  'list.ru',
]);

export const MAIL_PROVIDER_COUNT = providers.size;

/** The well-known provider whose domain this is, or lies below. */
export const exemptProviderOf = (domain: string): string | undefined =>
  withParents(domain).find((parent) => providers.has(parent));
