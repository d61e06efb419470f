import { foldText } from '@quorvelane/domain/arabic';
import { PLATFORM_ROLE_DEFAULTS, type PlatformRole } from '@quorvelane/domain/platformPermissions';
import type { PlatformAdmin } from '@quorvelane/superadmin-db/answers';
import type { Store } from '../store/store.ts';
import { readPeople } from './findPeople.ts';
import { platformGrantsOf } from './platformGrants.ts';

const RANKS = Object.keys(PLATFORM_ROLE_DEFAULTS) as PlatformRole[];
/** Whoever has no role, only exceptions, comes last. */
const rankOf = ({ roles }: PlatformAdmin) => roles.map((role) => RANKS.indexOf(role)).join('') || '9';
const nameOf = ({ firstName, lastName }: PlatformAdmin) => [firstName, lastName].filter(Boolean).join(' ');

/** A number as people type it: with or without the country, a zero or blanks. */
const digitsOf = (text: string) => (/^[\d\s()+./-]+$/.test(text) ? text.replace(/\D/g, '').replace(/^0+/, '') : '');

/** Those who run the service: owners first, then by roles and names. A term is found in name, address and number. */
export const findOperators = (store: Store, term = ''): PlatformAdmin[] => {
  const grants = platformGrantsOf(store);
  const text = foldText(term).trim();
  const words = text.split(/\s+/);
  const digits = digitsOf(text);
  return readPeople(store, grants.operators())
    .filter(({ firstName, lastName, email, phone }) => {
      const known = foldText([firstName, lastName, email].join(' '));
      return words.every((word) => known.includes(word)) || (digits && phone?.includes(digits));
    })
    .map(({ userId, firstName, lastName, email }) => ({
      userId,
      firstName,
      lastName,
      email,
      roles: grants.rolesOf(userId),
      overrides: grants.overridesOf(userId),
    }))
    .sort((one, other) => rankOf(one).localeCompare(rankOf(other)) || nameOf(one).localeCompare(nameOf(other), 'ar'));
};
