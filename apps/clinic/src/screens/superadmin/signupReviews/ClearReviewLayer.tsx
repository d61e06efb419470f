/*
 * Asks an operator to confirm that the target accounts are genuine, with an optional note, and
 * sends that decision to the server. The form and its step-up reason are handed to the shared
 * decision layer, while `send` makes the request and judges the answer. `onDecided` runs only when
 * the decision counts as made.
 */
import { isolate } from '@quorvelane/domain/arabic';
import { BanDecisionLayer } from '../bans/BanDecisionLayer';
import { DECIDE, type DecisionProps, demandAny } from './decisions';
import { useClearSignupReviews } from './reviewData';

/** Removes accounts from the queue for good, as genuine ones. */
export function ClearReviewLayer({ target: { userIds, label }, onDecided, ...layer }: DecisionProps) {
  const { mutateAsync } = useClearSignupReviews();
  return (
    <BanDecisionLayer
      {...layer}
      title={`تأكيد أن ${isolate(label)} ليس سبام`}
      consequences="سيُزال هذا الحساب من قائمة المراجعة نهائيًا، ولن يعود إليها حتى لو ارتفع تقييمه لاحقًا. لن يتأثّر الحساب نفسه بأي شكل."
      consequencesTestID="clear-consequences"
      note={{
        label: 'سبب القرار',
        helperText: 'لن يراه صاحب الحساب. هذا السجل هو ما يُقاس عليه دقّة النظام لاحقًا.',
        placeholder: 'مثال: عيادة حقيقية، الاسم مكتوب بأحرف لاتينية فقط',
        isOptional: true,
        testID: 'clear-review-note',
      }}
      submitLabel="ليس سبام"
      permission={DECIDE}
      stepUpReason="لإنهاء مراجعة حساب"
      failure="تعذّر إنهاء المراجعة"
      send={async ({ note }) => {
        const { cleared, failed } = await mutateAsync({ userIds, note });
        // This must come before `onDecided`: if no account was cleared and a refusal came back, it
        // throws, so the caller isn't told of a decision.
        demandAny(cleared, failed);
        onDecided();
      }}
    />
  );
}
