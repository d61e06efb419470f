/*
 * Lets operators see and steer the gate that decides which email domains may sign up. The manual
 * entries and the mode are in the store, behind `signUpGateOf`; the lists of throwaway domains and
 * of known mail providers are separate from them and aren't changed here. Typed domains pass
 * through `readDomain` before they are looked up, blocked or unblocked. Each change is written in
 * one transaction with its entry in the history, so neither exists without the other.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import {
  type BlockedDomain,
  blockDomainSchema,
  checkDomainSchema,
  type DomainCheckResult,
  listDomainsSchema,
  type SignupGateStatus,
  sayRegisteredAccounts,
  setGateModeSchema,
  type UnblockDomainResult,
  unblockDomainSchema,
} from '@quorvelane/superadmin-db/signUpGate';
import { userName } from '../../audit/relatedNames.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import { domainOf } from '../../signUps/domainOf.ts';
import { ATTEMPT_DAYS, signUpGateOf } from '../../signUps/gate.ts';
import { exemptProviderOf, MAIL_PROVIDER_COUNT } from '../../signUps/mailProviders.ts';
import { THROWAWAY_DOMAIN_COUNT, throwawayEntryOf } from '../../signUps/throwawayDomains.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

/**
 * The isolation keeps a Latin domain in its own reading order within the Arabic sentence.
 */
const quote = (domain: string) => `«${isolateLtr(domain)}»`;

/** Refuses what is no domain, and public suffixes: "com.sy" would block half of Syria. */
const readDomain = async (typed: string): Promise<string> => {
  // Imported late: the list of public suffixes takes a moment to read, and the server's start doesn't wait for it.
  const { getDomain } = await import('tldts-icann');
  // `getDomain` serves only as a test: it finds nothing in a bare suffix such as `com.sy`. What is
  // returned is the whole domain, so `mail.spam.example` isn't shortened to `spam.example`.
  const domain = domainOf(typed);
  if (getDomain(domain)) return domain;
  throw new ApiError('BAD_REQUEST', {}, `هذا ليس نطاق بريد كاملًا. المطلوب نطاق مثل ${quote('spam.example')}.`);
};

/** Who blocks, unblocks or sets the mode, and why, goes into the platform's history. */
export const signupGateRouter = router({
  status: operator('signupGate.status').query(({ ctx: { services } }): SignupGateStatus => {
    const gate = signUpGateOf(services.store);
    // An outcome without attempts may be missing from the result and then counts as 0.
    const { blocked = 0, would_block = 0, allowed = 0 } = gate.readAttempts();
    return {
      mode: gate.mode(),
      windowDays: ATTEMPT_DAYS,
      attempts: { blocked, wouldBlock: would_block, allowed },
      vendoredDomainCount: THROWAWAY_DOMAIN_COUNT,
      overrideCount: gate.countEntries(),
      allowlistedDomainCount: MAIL_PROVIDER_COUNT,
    };
  }),

  listDomains: operator('signupGate.listDomains')
    .input(listDomainsSchema)
    .query(({ ctx: { services }, input }): { data: BlockedDomain[] } => ({
      data: signUpGateOf(services.store)
        .listEntries(input)
        .map(({ domain, reason, added_by, added_at }) => ({
          domain,
          reason,
          addedByName: userName(services.rows, added_by),
          addedByEmail: services.accounts.findAccount({ id: added_by })?.email ?? null,
          addedAt: added_at,
        })),
    })),

  checkDomain: operator('signupGate.checkDomain')
    .input(checkDomainSchema)
    .query(async ({ ctx: { services }, input }): Promise<DomainCheckResult> => {
      const domain = await readDomain(input.domain);
      // The entry found can be that of a parent domain, which is why its own `domain` is reported
      // and not the one that was typed.
      const entry = signUpGateOf(services.store).entryOf(domain);
      return {
        allowlistedAncestor: exemptProviderOf(domain) ?? null,
        overrideMatch: entry?.domain ?? null,
        overrideReason: entry?.reason ?? null,
        vendoredMatch: throwawayEntryOf(domain) ?? null,
        existingAccounts: services.accounts.countOnDomain(domain),
      };
    }),

  setMode: operator('signupGate.setMode')
    .input(setGateModeSchema)
    .mutation(({ ctx: { services, operator: caller }, input: { mode, reason } }): void =>
      services.store.transaction(() => {
        const gate = signUpGateOf(services.store);
        // Has to be read before `setMode`, or the history would show the new mode twice. If
        // `setMode` reports no change, nothing is noted.
        const before = gate.mode();
        if (!gate.setMode(mode)) return;
        platformHistoryOf(services.store).note({
          actor_id: caller.userId,
          action: 'signupGate.setMode',
          target: 'signupGate',
          reason,
          details: { before, after: mode },
        });
      }),
    ),

  blockDomain: operator('signupGate.blockDomain')
    .input(blockDomainSchema)
    .mutation(async ({ ctx: { services, operator: caller }, input }): Promise<void> => {
      const domain = await readDomain(input.domain);
      const { store, accounts } = services;
      const { reason } = input;
      // Checked before the store is touched. No acknowledgement gets past this, unlike the warning
      // about existing accounts below.
      const provider = exemptProviderOf(domain);
      if (provider) {
        throw new ApiError('BAD_REQUEST', {}, `لا يمكن حظر ${quote(provider)}، فهو من مزوّدي البريد المعروفين.`);
      }
      // The domain is read before this point because that is asynchronous, while the transaction
      // runs in one go. The checks and the new entry thus see the same state.
      store.transaction(() => {
        const gate = signUpGateOf(store);
        // Only an entry for exactly this domain is a conflict. With `spam.example` blocked,
        // `mail.spam.example` can still get an entry of its own.
        if (gate.entryOf(domain)?.domain === domain) {
          throw new ApiError('CONFLICT', {}, `النطاق ${quote(domain)} محظور من قبل.`);
        }
        const existing = accounts.countOnDomain(domain);
        // The first try fails with the number of accounts in the message; sending the same request
        // with `acknowledgeExistingAccounts` goes through. The number is noted in the history
        // either way, also when it is 0.
        if (existing > 0 && !input.acknowledgeExistingAccounts) {
          const registered = sayRegisteredAccounts(existing, (count) => count.toLocaleString('ar-SY'));
          throw new ApiError(
            'PRECONDITION_FAILED',
            {},
            `على النطاق ${quote(domain)} ${registered}. يمنع الحظر إنشاء حسابات جديدة عليه، ولا يمسّ الموجود منها.`,
          );
        }
        gate.add({ domain, reason, added_by: caller.userId });
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'signupGate.blockDomain',
          target: domain,
          reason,
          details: { existingAccounts: existing },
        });
      });
    }),

  unblockDomain: operator('signupGate.unblockDomain')
    .input(unblockDomainSchema)
    .mutation(async ({ ctx: { services, operator: caller }, input }): Promise<UnblockDomainResult> => {
      const domain = await readDomain(input.domain);
      const { store } = services;
      store.transaction(() => {
        // Throwing inside the transaction means that a domain without a manual entry leaves no
        // trace in the history.
        if (!signUpGateOf(store).remove(domain)) {
          throw new ApiError('NOT_FOUND', {}, `النطاق ${quote(domain)} ليس في قائمة النطاقات المحظورة يدويًا.`);
        }
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'signupGate.unblockDomain',
          target: domain,
          reason: input.reason,
          details: {},
        });
      });
      // Removing the manual entry doesn't touch the list of throwaway domains. If that one covers
      // the domain too, the matching entry is returned, so the caller learns that the domain is
      // still blocked.
      return { stillBlockedByVendoredList: throwawayEntryOf(domain) ?? null };
    }),
});
