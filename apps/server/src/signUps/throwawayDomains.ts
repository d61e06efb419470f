import { disposableEmailBlocklistSet } from 'disposable-email-domains-js';
import { withParents } from './domainOf.ts';
import { exemptProviderOf } from './mailProviders.ts';

// Once, while the server starts: the package reads its list anew at each call, which takes some 10 ms.
const throwawayDomains: ReadonlySet<string> = disposableEmailBlocklistSet();

export const THROWAWAY_DOMAIN_COUNT = throwawayDomains.size;

/** The entry of the built-in list that has the domain, or one above it. */
export const throwawayEntryOf = (domain: string): string | undefined =>
  withParents(domain).find((parent) => throwawayDomains.has(parent));

/** Whether addresses there are made to be used once. */
export const isThrowaway = (domain: string): boolean => !exemptProviderOf(domain) && Boolean(throwawayEntryOf(domain));
