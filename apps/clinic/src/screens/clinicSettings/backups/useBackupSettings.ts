import { useValue } from '@legendapp/state/react';
import type { AppRouter } from '@quorvelane/server/router';
import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import type { inferRouterOutputs } from '@trpc/server';
import { useIsFocused } from 'expo-router';
import { showToast } from '#/components/toast';
import { trpc } from '#/library/api/trpc';
import { useIsDisconnected } from '#/library/data/useIsDisconnected';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { isTrulyOffline$ } from '#/library/session/offline';
import { StepUpDismissedError, withStepUp } from '#/library/session/stepUp';
import { useOrganization } from '#/library/user/organizationContext';
import { takeConsentResult } from './connectGoogleDrive';

const logger = createLogger('Backups');

export type BackupSettings = inferRouterOutputs<AppRouter>['scheduledExport']['settings'];
export type BackupSchedule = Pick<BackupSettings, 'interval' | 'destination' | 'retention'>;

/** How often the server is polled while it makes a backup. */
const ASK_AGAIN_AFTER_MS = 3000;

const keyOf = (organizationId: string) => ['backup-settings', organizationId];

const tellOfConsent = (drive: BackupSettings['drive']) => {
  const result = takeConsentResult(drive !== null && !drive.needsConsent);
  if (result === 'given') showToast({ id: 'drive-consent', text: 'تم ربط Google Drive', place: 'top' });
  if (result === 'refused') {
    const text = 'لم يُربط Google Drive: لم يُمنح الإذن';
    showToast({ id: 'drive-consent', text, tone: 'warning', place: 'top' });
  }
};

/** Shows why something failed, unless the user cancelled it by not confirming who they are. */
export const tellBackupFailure = (outcome: string, error: unknown) => {
  if (error instanceof StepUpDismissedError) return;
  logger.error(outcome, error);
  showToast({ id: 'backups-failed', text: explainFailure(error, outcome), tone: 'error' });
};

/** The backup settings on the server: the schedule, the connected Drive, and whether a backup is being made now. */
export const useBackupSettings = () => {
  const { organizationId } = useOrganization();
  const queries = useQueryClient();
  const isDisconnected = useIsDisconnected();
  const isOffline = useValue(isTrulyOffline$) || isDisconnected;
  const queryKey = keyOf(organizationId);
  const { data, error, isFetching, refetch } = useQuery({
    queryKey,
    queryFn: async () => {
      const settings = await trpc.scheduledExport.settings.query({ organizationId });
      tellOfConsent(settings.drive);
      return settings;
    },
    // Always stale: other members change the settings too, and scheduled backups start by themselves.
    staleTime: 0,
    refetchInterval: ({ state }) => (state.data?.isCopying ? ASK_AGAIN_AFTER_MS : false),
    subscribed: useIsFocused(),
  });

  const change = (changes: Partial<BackupSettings>) =>
    queries.setQueryData<BackupSettings>(queryKey, (known) => known && { ...known, ...changes });

  const saving = useMutation({
    mutationKey: ['save', ...queryKey],
    // A shared scope runs them one after the other, so that the last choice counts.
    scope: { id: 'backup-settings' },
    networkMode: 'always',
    // One request, which is on its way at once: the page may be closed right after the press.
    mutationFn: (changes: Partial<BackupSchedule>) =>
      withStepUp(
        () => trpc.scheduledExport.saveSettings.mutate({ organizationId, ...changes }),
        'لتغيير إعدادات النسخ الاحتياطي',
      ),
    onMutate: async (changes) => {
      await queries.cancelQueries({ queryKey });
      const before = queries.getQueryData<BackupSettings>(queryKey);
      change(changes);
      return before;
    },
    onError: (failure, _, before) => {
      if (before) queries.setQueryData(queryKey, before);
      tellBackupFailure('تعذّر حفظ إعدادات النسخ الاحتياطي', failure);
    },
    onSettled: () => {
      if (queries.isMutating({ mutationKey: ['save', ...queryKey] }) === 1)
        void queries.invalidateQueries({ queryKey });
    },
  });

  return {
    settings: data,
    error,
    isFetching,
    isOffline,
    refetch,
    save: (changes: Partial<BackupSchedule>) => saving.mutate(changes),
    /** Shows at once that a backup is being made, before the server has answered. */
    markCopying: () => change({ isCopying: true }),
  };
};

export type BackupSettingsState = ReturnType<typeof useBackupSettings>;
