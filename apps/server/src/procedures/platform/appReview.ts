/*
 * Creates, shows and revokes sets of demo clinics for store reviewers, and renews the password of
 * one slot. A set has numbered slots, each with its own password and several personas who share
 * it. Creating and renewing hash passwords, which takes time, so the right to do so is demanded
 * again after the wait. Plain passwords go back to the caller in the answer and are kept out of
 * the history. A set moves through states: a password can be renewed only once it has succeeded,
 * and revoking sets its job to cleaning up.
 */
import { randomBytes } from 'node:crypto';
import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import {
  type AppReviewSet,
  appReviewSetIdSchema,
  type CreatedAppReviewSet,
  createAppReviewSetSchema,
  previewAppReviewSetSchema,
  type RotatedAppReviewPassword,
  revokeAppReviewSetSchema,
  rotateAppReviewPasswordSchema,
} from '@quorvelane/superadmin-db/appReview';
import { createSet } from '../../appReview/createSet.ts';
import { findSet, listSets } from '../../appReview/describeSet.ts';
import { makePassword } from '../../appReview/makePassword.ts';
import { previewSet } from '../../appReview/previewSet.ts';
import { restoreAccount } from '../../appReview/restoreAccount.ts';
import { reviewSetsOf } from '../../appReview/reviewSets.ts';
import { hashPassword } from '../../auth/passwords.ts';
import { jobsOf } from '../../jobs/jobs.ts';
import { platformHistoryOf } from '../../operators/platformHistory.ts';
import type { Services } from '../../services.ts';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const CREATE: PlatformPermission = { on: 'demo_accounts', action: 'create' };

/**
 * Fills in what was not given: eight random hex digits as the seed and today's date in UTC. Since
 * preview and createSet both use it, passing the same seed and date to both gives them the same
 * story, while leaving out the seed draws a new one for each call.
 */
const storyOf = ({ seed, anchorDate }: { seed?: string; anchorDate?: string }) => ({
  seed: seed ?? randomBytes(4).toString('hex'),
  anchorDate: anchorDate ?? new Date().toISOString().slice(0, 10),
});

const requireSet = (services: Services, id: string): AppReviewSet => {
  const set = findSet(services, id);
  if (!set) throw new ApiError('NOT_FOUND', {}, 'لم تعد هذه المجموعة موجودة.');
  return set;
};

/** Made-up clinics and accounts for those who judge the application in the stores. */
export const appReviewRouter = router({
  list: operator('appReview.list').query(({ ctx }) => listSets(ctx.services)),

  get: operator('appReview.get')
    .input(appReviewSetIdSchema)
    .query(({ ctx, input }) => requireSet(ctx.services, input.setId)),

  preview: operator('appReview.preview')
    .input(previewAppReviewSetSchema)
    .query(({ input }) => previewSet(input.markets, storyOf(input))),

  createSet: operator('appReview.createSet')
    .input(createAppReviewSetSchema)
    .mutation(async ({ ctx: { services, operator: caller }, input }): Promise<CreatedAppReviewSet> => {
      const { store } = services;
      const { label, markets, slotCount, reason = null } = input;
      // One password for each slot, in slot order; the hashes keep that order, since Promise.all
      // does.
      const passwords = Array.from({ length: slotCount }, makePassword);
      // Done ahead of the transaction, whose callback is synchronous and cannot wait for a hash.
      const hashes = await Promise.all(passwords.map((password) => hashPassword(password)));
      const setId = store.transaction(() => {
        caller.demand(CREATE);
        const options = { label, store: input.store, markets, ...storyOf(input) };
        const id = createSet(services, options, hashes, caller.userId);
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'appReview.createSet',
          target: id,
          reason,
          details: { label, store: input.store, markets, slotCount },
        });
        return id;
      });
      // Slots count from 1: with three passwords, index 0 to 2 becomes slot 1 to 3.
      return { setId, slots: passwords.map((password, index) => ({ slot: index + 1, password })) };
    }),

  rotatePassword: operator('appReview.rotatePassword')
    .input(rotateAppReviewPasswordSchema)
    .mutation(async ({ ctx: { services, operator: caller }, input }): Promise<RotatedAppReviewPassword> => {
      const { accounts, store } = services;
      const { setId, slot, reason = null } = input;
      const set = requireSet(services, setId);
      if (set.status !== 'succeeded') throw new ApiError('CONFLICT', {}, 'هذه المجموعة ليست جاهزة للاستخدام.');
      // Empty both if the set is not found here and if it has no slot of that number.
      const personas = reviewSetsOf(store)
        .find(setId)
        ?.slots.find((it) => it.slot === slot)?.personas;
      if (!personas) throw new ApiError('NOT_FOUND', {}, 'لا توجد نسخة بهذا الرقم.');

      const password = makePassword();
      // A persona whose account is gone cannot get a password. It is left out here and reported as
      // missing, apart from those that failed.
      const present = personas.filter(({ userId }) => accounts.findAccount({ id: userId }));
      // Demanded only once: if the right ended between two, nobody would learn the first one's password.
      let isAllowed = false;
      // The flag is set only after demand has passed, so a refusal does not count and the next
      // call demands again.
      const demandOnce = () => {
        if (!isAllowed) caller.demand(CREATE);
        isAllowed = true;
      };
      // Waits for all of them even if some fail: with Promise.all the first failure would end the
      // call, and the password already given to the others would be lost.
      const changes = await Promise.allSettled(
        present.map((persona) =>
          accounts.setPassword(persona.userId, password, {
            judge: () => {
              demandOnce();
              restoreAccount(services, persona, { userId: caller.userId, isOperator: true });
            },
          }),
        ),
      );
      // Whoever had lost this right by then is refused, and not told that the accounts failed.
      demandOnce();
      // changes has the order of present, so the index links each result to its persona.
      const failed = present.filter((_, index) => changes[index]?.status === 'rejected').map(({ email }) => email);
      platformHistoryOf(store).note({
        actor_id: caller.userId,
        action: 'appReview.rotatePassword',
        target: setId,
        reason,
        details: { slot, failed },
      });
      return {
        password,
        failed,
        missing: personas.filter((persona) => !present.includes(persona)).map(({ email }) => email),
      };
    }),

  revoke: operator('appReview.revoke')
    .input(revokeAppReviewSetSchema)
    .mutation(({ ctx: { services, operator: caller }, input: { setId, reason } }): void => {
      // Needed on top of the procedure's own check, because revoking a set does away with its
      // clinics.
      caller.demand({ on: 'organizations', action: 'delete' });
      const { store } = services;
      const { status } = requireSet(services, setId);
      // Pressed twice, or by two operators.
      if (status === 'cleaning_up' || status === 'cleaned') return;
      store.transaction(() => {
        reviewSetsOf(store).revoke(setId);
        // The id of the set is also the id of its job. Both are changed together with the note, so
        // a set cannot be revoked without its clean-up being due.
        jobsOf(store).setStatus(setId, 'cleaning_up');
        platformHistoryOf(store).note({
          actor_id: caller.userId,
          action: 'appReview.revoke',
          target: setId,
          reason,
          details: {},
        });
      });
    }),
});
