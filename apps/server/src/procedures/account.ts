/*
 * Lets signed-in users manage their own account: deletion with its status, removal of an empty
 * account, the end of onboarding and the dropping of an email change. Each procedure takes the
 * account from the session, never from the input, so a caller cannot name somebody else's.
 * Deletion takes two calls: the first sends a one-time code, the second confirms it and schedules
 * the deletion. Both work out the contact anew, so a code is found again only while that contact
 * stays the same.
 */
import { z } from 'zod';
import { reviewSetsOf } from '../appReview/reviewSets.ts';
import { accountAsker } from '../auth/accountAsker.ts';
import { addressOf } from '../auth/contacts.ts';
import { accountDeletionsOf } from '../auth/deletion/accountDeletions.ts';
import { deletionContact, deletionStatus } from '../auth/deletion/deletionStatus.ts';
import { isEmptyAccount } from '../auth/deletion/emptyAccounts.ts';
import { forgetAccount } from '../auth/deletion/forgetAccount.ts';
import { emailChangesOf } from '../auth/emailChanges.ts';
import { accountDeletionMessage } from '../auth/messages.ts';
import { oneTimeCodesOf } from '../auth/oneTimeCodes.ts';
import { completeOnboarding } from '../onboarding/completeOnboarding.ts';
import { ApiError } from './ApiError.ts';
import { router, signedIn } from './base.ts';
import { sendCodesFor } from './sendCodesFor.ts';

const WRONG_CODE = 'الرمز غير صحيح أو انتهت صلاحيته.';
const ALREADY_DELETING = 'بدأ حذف حسابك، ولم يعد إلغاؤه ممكنًا.';
const NOT_EMPTY = 'في هذا الحساب بيانات، ولا يمكن حذفه من هنا.';
const REFUSALS = {
  tooMany: 'طلبت رموزًا كثيرة خلال وقت قصير. يرجى الانتظار قليلًا ثم إعادة المحاولة.',
  noPhones: 'لا يمكن حاليًا إرسال رمز التأكيد إلى رقم هاتفك. يرجى إضافة بريد إلكتروني إلى حسابك أولًا، ليصل الرمز إليه.',
};

/** A user's own account, as far as the sign-in service has no call for it. */
export const accountRouter = router({
  deletionStatus: signedIn.query(({ ctx }) => deletionStatus(ctx.services, ctx.session.userId)),

  requestDeletion: signedIn.mutation(async ({ ctx }) => {
    const { store, outbox } = ctx.services;
    const { userId } = ctx.session;
    // With a deletion already scheduled, a repeated request ends quietly and no further code goes
    // out.
    if (accountDeletionsOf(store).find(userId)) return;
    // Reviewers of the app stores always try this, and nobody reads what is sent to their accounts.
    if (reviewSetsOf(store).hasUser(userId)) return accountDeletionsOf(store).schedule(userId);
    const contact = deletionContact(ctx.services, userId);
    await sendCodesFor(ctx.services, { contact, ...REFUSALS }, () => {
      // The code is tied to purpose, address and account. confirmDeletion looks it up by the same
      // purpose and address, then compares the account itself.
      const issued = oneTimeCodesOf(store).issue({
        purpose: 'account_deletion',
        contact: addressOf(contact),
        asker: accountAsker(ctx.services, userId, ctx.address, addressOf(contact)),
        accountId: userId,
      });
      outbox.send(accountDeletionMessage(contact, issued.code));
      return [issued];
    });
  }),

  confirmDeletion: signedIn.input(z.object({ code: z.string() })).mutation(({ ctx, input }) => {
    const { store } = ctx.services;
    const { userId } = ctx.session;
    // The answer to the first call may have been lost on its way.
    if (accountDeletionsOf(store).find(userId)) return;
    const contact = addressOf(deletionContact(ctx.services, userId));
    const confirmed = oneTimeCodesOf(store).confirm('account_deletion', contact, input.code);
    // One refusal covers two cases: without a confirmed code the left side is undefined, which
    // equals no user id, and a code issued for another account carries a different id.
    if (confirmed?.accountId !== userId) throw new ApiError('BAD_REQUEST', {}, WRONG_CODE);
    accountDeletionsOf(store).schedule(userId);
  }),

  cancelDeletion: signedIn.mutation(({ ctx }) => {
    const deletions = accountDeletionsOf(ctx.services.store);
    deletions.cancel(ctx.session.userId);
    // The entry is looked up again after cancelling: if it is still there, it could not be
    // cancelled. Nothing found counts as success, even if no deletion was ever scheduled.
    if (deletions.find(ctx.session.userId)) throw new ApiError('CONFLICT', {}, ALREADY_DELETING);
  }),

  /** At once and without a code: there is nothing in it to lose. */
  deleteEmpty: signedIn.mutation(({ ctx: { services, session } }) =>
    services.store.transaction(() => {
      // Check and removal share one transaction, so no data can be added between them and then be
      // lost.
      if (!isEmptyAccount(services, session.userId)) throw new ApiError('CONFLICT', {}, NOT_EMPTY);
      forgetAccount(services, session.userId);
    }),
  ),

  completeOnboarding: signedIn.mutation(({ ctx }) => completeOnboarding(ctx.services, ctx.session.userId)),

  cancelEmailChange: signedIn.mutation(({ ctx }) => emailChangesOf(ctx.services.store).remove(ctx.session.userId)),
});
