/*
 * Connects and disconnects Google Drive through two mutations that report their failures with
 * tellBackupFailure. Connecting ends once the consent page is opened; its result is shown later,
 * when the settings are fetched again. Disconnecting refetches the settings itself, whether it
 * worked or not.
 */
import { useMutation } from '@tanstack/react-query';
import { trpc } from '#/library/api/trpc';
import { withStepUp } from '#/library/session/stepUp';
import { useOrganization } from '#/library/user/organizationContext';
import { connectGoogleDrive } from './connectGoogleDrive';
import { tellBackupFailure } from './useBackupSettings';

/** Connects the clinic's backups to a Google Drive, and disconnects them. */
export const useDriveConnection = (refetch: () => Promise<unknown>) => {
  const { organizationId } = useOrganization();
  const connecting = useMutation({
    mutationFn: () => connectGoogleDrive(organizationId),
    // Without a network the request fails at once instead of waiting for one.
    networkMode: 'always',
    onError: (error) => tellBackupFailure('تعذّر ربط Google Drive', error),
  });
  // The promise of refetch is returned from onSettled, so isBusy stays true until the new settings
  // are in.
  const disconnecting = useMutation({
    mutationFn: () =>
      withStepUp(
        () => trpc.scheduledExport.disconnect.mutate({ organizationId }),
        'لقطع ربط Google Drive بالنسخ الاحتياطي',
      ),
    networkMode: 'always',
    onError: (error) => tellBackupFailure('تعذّر قطع ربط Google Drive', error),
    onSettled: refetch,
  });
  return {
    // Unlike mutateAsync, mutate returns no promise, so a failure reaches onError and leaves no
    // unhandled rejection.
    connect: () => connecting.mutate(),
    disconnect: () => disconnecting.mutate(),
    isBusy: connecting.isPending || disconnecting.isPending,
  };
};

export type DriveConnection = ReturnType<typeof useDriveConnection>;
