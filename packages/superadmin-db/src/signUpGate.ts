import { z } from 'zod';
import { REASON_LENGTH } from './reasonLength.ts';

/*
 * The gate that refuses new accounts by the domain of their e-mail address, as operators see and set it.
 */

/** The gate refuses accounts, only records which ones it would have refused, or does nothing. */
export const GATE_MODES = ['enforce', 'shadow', 'off'] as const;
export type GateMode = (typeof GATE_MODES)[number];

/** What the gate decided about a new account. */
export const GATE_DECISIONS = ['allowed', 'blocked', 'would_block'] as const;
export type GateDecision = (typeof GATE_DECISIONS)[number];

export type SignupGateStatus = {
  mode: GateMode;
  windowDays: number;
  /** In the last `windowDays` days. */
  attempts: { blocked: number; wouldBlock: number; allowed: number };
  /** The sizes of three lists: built-in blocked domains, those of the operators, and providers never refused. */
  vendoredDomainCount: number;
  overrideCount: number;
  allowlistedDomainCount: number;
};

/** A domain that an operator blocked. */
export type BlockedDomain = {
  domain: string;
  reason: string;
  addedByName: string | null;
  addedByEmail: string | null;
  /** An ISO date and time. */
  addedAt: string;
};

export type DomainCheckResult = {
  /** The never refused provider to which the domain belongs. */
  allowlistedAncestor: string | null;
  /** The operators' entry that blocks it, and why. */
  overrideMatch: string | null;
  overrideReason: string | null;
  /** The built-in entry that blocks it. */
  vendoredMatch: string | null;
  existingAccounts: number;
};

let plurals: Intl.PluralRules | undefined;

/** "حسابان مسجّلان", as in "على هذا النطاق حسابان مسجّلان". */
export const sayRegisteredAccounts = (count: number, format: (count: number) => string): string => {
  if (count === 0) return 'لا حسابات مسجّلة';
  plurals ??= new Intl.PluralRules('ar');
  const rule = plurals.select(count);
  if (rule === 'one') return 'حساب واحد مسجّل';
  if (rule === 'two') return 'حسابان مسجّلان';
  return `${format(count)} ${rule === 'few' ? 'حسابات مسجّلة' : 'حسابًا مسجّلًا'}`;
};

/** The entry of the built-in list that still blocks the domain, if there is one. */
export type UnblockDomainResult = { stillBlockedByVendoredList: string | null };

const reason = z.string().trim().min(REASON_LENGTH.min).max(REASON_LENGTH.max);
/** As it was typed, perhaps as a whole address: the server extracts the domain. */
const domain = z.string().max(500);

export const setGateModeSchema = z.object({ mode: z.enum(GATE_MODES), reason });
export const blockDomainSchema = z.object({ domain, reason, acknowledgeExistingAccounts: z.boolean() });
export const unblockDomainSchema = z.object({ domain, reason });
export const checkDomainSchema = z.object({ domain });
export const listDomainsSchema = z.object({ limit: z.int().min(1).max(200), offset: z.int().min(0) });
