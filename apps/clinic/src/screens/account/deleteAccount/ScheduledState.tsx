/*
 * Shows that the deletion is scheduled, with the remaining days and the date, and offers to cancel
 * it. The warning about clinics appears in its `scheduled` wording, because the restriction to
 * reading already applies. After a cancellation nothing changes here directly: the parent switches
 * to the request state once the deletion status no longer says scheduled.
 */
import { Button, ButtonText } from '#/components/Button';
import { Text } from '#/components/Text';
import { userMessageOf } from '#/library/explainFailure';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useCancelAccountDeletion } from '#/library/user/accountDeletion';
import { formatDaysAr, formatDeletionDateAr } from '#/utils/arabicCounts';
import { BackupSuggestion } from './BackupSuggestion';
import { ErrorNote } from './ErrorNote';
import { type SoleOwnedOrganization, SoleOwnerWarning } from './SoleOwnerWarning';

/**
 * The parent passes 0 for `daysRemaining` if the status gives no number, so the text can rely on
 * one.
 */
type Props = {
  scheduledFor: Date;
  daysRemaining: number;
  soleOwnedOrganizations: readonly SoleOwnedOrganization[];
};

export function ScheduledState({ scheduledFor, daysRemaining, soleOwnedOrganizations }: Props) {
  const { locale } = useLocale();
  // `error` is kept by the mutation until the next attempt, so the message below the button
  // disappears when the user tries again.
  const { mutate, isPending, error } = useCancelAccountDeletion();
  return (
    <>
      <Text role="heading" className="font-semibold text-xl">
        تمت جدولة حذف حسابك
      </Text>
      <ErrorNote
        testID="delete-account-scheduled"
        text={`سيُحذف حسابك نهائيًا بعد ${formatDaysAr(daysRemaining, locale)}، في ${formatDeletionDateAr(scheduledFor, locale)}. يمكنك إلغاء الحذف في أي وقت قبل ذلك.`}
      />
      <SoleOwnerWarning organizations={soleOwnedOrganizations} scheduled />
      <BackupSuggestion />
      <Button testID="delete-account-cancel" isLoading={isPending} onPress={() => mutate()}>
        <ButtonText>إلغاء حذف الحساب</ButtonText>
      </Button>
      {error && (
        <Text role="alert" className="text-error-700 text-sm">
          {userMessageOf(error) ?? 'تعذّر إلغاء الحذف. حاول مرّة أخرى.'}
        </Text>
      )}
    </>
  );
}
