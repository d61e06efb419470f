import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { useAccountDeletionStatus } from '#/library/user/accountDeletion';
import { useUser } from '#/library/user/userContext';
import { ErrorNote } from './ErrorNote';
import { RequestState } from './RequestState';
import { ScheduledState } from './ScheduledState';

/** The page on which people request the deletion of their account, or cancel it. */
export function DeleteAccountScreen() {
  const status = useAccountDeletionStatus(useUser().userId);
  return (
    <SettingsPage
      // A new key scrolls to the top, where the new state is shown, and away from a double tap that would revert it.
      key={status.data?.state === 'scheduled' ? 'scheduled' : 'request'}
      title="حذف الحساب"
      parentHref="/settings/profile"
      className="gap-5 px-4 py-6"
    >
      <Status {...status} />
    </SettingsPage>
  );
}

function Status({ data, isLoading }: Pick<ReturnType<typeof useAccountDeletionStatus>, 'data' | 'isLoading'>) {
  if (isLoading) return <Spinner size="large" />;
  if (!data) return <ErrorNote text="تعذّر تحميل حالة الحساب. تحقّق من اتصالك بالإنترنت ثم حاول مرّة أخرى." />;
  const { state, scheduledFor, daysRemaining, soleOwnedOrganizations, blockedReason } = data;
  if (state === 'scheduled' && scheduledFor) {
    return (
      <ScheduledState
        scheduledFor={new Date(scheduledFor)}
        daysRemaining={daysRemaining ?? 0}
        soleOwnedOrganizations={soleOwnedOrganizations}
      />
    );
  }
  return (
    <RequestState
      soleOwnedOrganizations={soleOwnedOrganizations}
      blockedReason={blockedReason}
      awaitingCode={state === 'awaiting_confirmation'}
    />
  );
}
