import { useMutation } from '@tanstack/react-query';
import { trpc } from '#/library/api/trpc';
import { withStepUp } from '#/library/session/stepUp';
import { useOrganization } from '#/library/user/organizationContext';
import { connectGoogleDrive } from './connectGoogleDrive';
import { tellBackupFailure } from './useBackupSettings';

/** Links the clinic's copies to a Google account, and ends that. */
export const useDriveConnection = (refetch: () => Promise<unknown>) => {
  const { organizationId } = useOrganization();
  const connecting = useMutation({
    mutationFn: () => connectGoogleDrive(organizationId),
    // Without a network it fails, and says so, instead of waiting for one.
    networkMode: 'always',
    onError: (error) => tellBackupFailure('تعذّر ربط Google Drive', error),
  });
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
    connect: () => connecting.mutate(),
    disconnect: () => disconnecting.mutate(),
    isBusy: connecting.isPending || disconnecting.isPending,
  };
};

export type DriveConnection = ReturnType<typeof useDriveConnection>;
