/*
 * Shows one clone job according to its status: progress while it is under way, an error if it
 * failed, and the new accounts once it succeeded. `CloneJobPanel` reads the job by its id and
 * chooses the parts; `Result` lists the accounts and offers their addresses for copying; `CleanUp`
 * asks for a reason and a second factor before it requests the deletion. The panel keeps no state
 * of the job itself, so what it shows follows the answers of `useCloneStatus`.
 */
import type { CloneJob } from '@quorvelane/superadmin-db/clones';
import Check from 'lucide-react-native/icons/check';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import Copy from 'lucide-react-native/icons/copy';
import Info from 'lucide-react-native/icons/info';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { Button, ButtonIcon, ButtonText } from '#/components/Button';
import { CopyValueButton } from '#/components/CopyValueButton';
import { LoadingState } from '#/components/LoadingState';
import { NoticeBox } from '#/components/NoticeBox';
import { ProgressBar } from '#/components/ProgressBar';
import { StepUpButtonIcon } from '#/components/permissions/StepUpIcons';
import { RowGroup } from '#/components/RowGroup';
import { Text } from '#/components/Text';
import { showToast } from '#/components/toast';
import { useCopyable } from '#/components/useCopyable';
import { useShortDate } from '#/library/locale/useShortDate';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { RevokeLayer } from '../frame/RevokeLayer';
import { useCleanupClone, useCloneStatus } from './cloneData';
import { CLONE_COPY, CLONE_STAGE_LABELS, CLONE_STATUS_LABELS } from './cloneTexts';
import { SummaryRow } from './Section';

/**
 * Used for both the step-up of the deletion and the icon on its button, so the two can't disagree.
 * Deleting a copy needs the same permission as creating one.
 */
const CREATE = { on: 'demo_accounts', action: 'create' } as const;
const { result, cleanup, review, errors } = CLONE_COPY;

/** The status of the copy that was started last on this page. */
export function CloneJobPanel({ jobId, canCleanUp }: { jobId: string; canCleanUp: boolean }) {
  const query = useCloneStatus(jobId);
  const { data: job } = query;
  // Checked before the missing job below, because a query without an answer has no job either and
  // would otherwise show the loading state.
  if (isUnansweredQuery(query)) return <NoAnswerState query={query} title="تعذّر عرض حال النسخة" />;
  if (!job) return <LoadingState />;
  // Queued shows the bar and the clean-up button; running adds the stage, if there is one.
  // Succeeded shows the result and the button, failed only the error, and cleaning up only the
  // bar, so a deletion can't be requested again from here while one is under way. The button also
  // needs `canCleanUp`. A status outside these five would leave just the heading.
  const { status, stage, progress, error } = job;
  return (
    <RowGroup title={status === 'succeeded' ? result.heading : CLONE_STATUS_LABELS[status]} testID="clone-job">
      {(status === 'queued' || status === 'running' || status === 'cleaning_up') && (
        <View className="gap-2 p-4">
          {status === 'running' && stage && <Text className="text-sm">{CLONE_STAGE_LABELS[stage]}</Text>}
          <ProgressBar value={progress} />
        </View>
      )}
      {status === 'failed' && (
        <NoticeBox tone="error" icon={CircleAlert} className="rounded-none px-4">
          {error ?? errors.generic}
        </NoticeBox>
      )}
      {status === 'succeeded' && <Result job={job} />}
      {(status === 'queued' || status === 'running' || status === 'succeeded') && canCleanUp && (
        <View className="flex-row px-4 py-3">
          <CleanUp jobId={jobId} />
        </View>
      )}
    </RowGroup>
  );
}

/**
 * Rendered only for a job that succeeded. The e-mail address is the key of each row, so it has to
 * be unique within the job. The clinic and the expiry date are left out where the job has none.
 */
function Result({ job: { accounts, expiresAt } }: { job: CloneJob }) {
  const shortDate = useShortDate();
  // Puts one address on each line, without type or clinic: three accounts give three lines.
  // `hasJustBeenCopied` switches the button's icon and label together.
  const { onPress: copyAll, hasJustBeenCopied } = useCopyable(accounts.map(({ email }) => email).join('\n'));
  return (
    <View className="gap-3 p-4">
      <NoticeBox tone="info" icon={Info}>
        {result.magicLink}
      </NoticeBox>
      <View>
        <View className="flex-row gap-3 border-outline-100 border-b pb-2">
          <Text className="flex-1 text-typography-500 text-xs">{result.columnEmail}</Text>
          <Text className="w-20 text-typography-500 text-xs">{result.columnType}</Text>
          <View className="w-8" />
        </View>
        {accounts.map(({ email, type, clinic }) => (
          <View key={email} className="min-h-11 flex-row items-center gap-3 py-1">
            <View className="min-w-0 flex-1 items-start">
              <Text selectable className="text-sm web:break-all" style={{ writingDirection: 'ltr' }}>
                {email}
              </Text>
              {clinic && <Text className="text-typography-500 text-xs">{clinic}</Text>}
            </View>
            <Text className="w-20 text-sm">{type}</Text>
            <CopyValueButton value={email} label={result.copy} />
          </View>
        ))}
      </View>
      <Button variant="outline" size="sm" className="self-start" onPress={copyAll} testID="clone-copy-all">
        <ButtonIcon as={hasJustBeenCopied ? Check : Copy} />
        <ButtonText>{hasJustBeenCopied ? result.copied : result.copyAll}</ButtonText>
      </Button>
      {expiresAt && <SummaryRow label={review.expiryLabel} value={shortDate(expiresAt, { withTime: true })} />}
    </View>
  );
}

/**
 * The layer collects the reason and guards the request; its `trigger` passes the props that make
 * the button open it. Spreading them last lets them win over the button's own props.
 */
function CleanUp({ jobId }: { jobId: string }) {
  const { mutateAsync: cleanUp } = useCleanupClone();
  return (
    <RevokeLayer
      title={cleanup.title}
      consequences={cleanup.body}
      reason={{ label: cleanup.reasonLabel, placeholder: cleanup.reasonPlaceholder, testID: 'clone-cleanup-reason' }}
      submitLabel={cleanup.confirm}
      permission={CREATE}
      stepUpReason="لحذف نسخة عيادة"
      refusal="لم يكتمل تأكيد الهوية، ولم تُحذف النسخة."
      failure="تعذّر حذف النسخة"
      send={async (reason) => {
        // Waiting here keeps the success toast from showing for a request that failed: a rejection
        // skips the toast and reaches the layer through the promise of `send`.
        await cleanUp({ jobId, reason });
        // This confirms only that the deletion has started. Its progress then shows in the panel,
        // through the job's status.
        showToast({ id: 'clone-cleanup-started', text: cleanup.started, tone: 'success' });
      }}
      trigger={(trigger) => (
        <Button variant="outline" action="negative" size="sm" testID="clone-cleanup" {...trigger}>
          <ButtonIcon as={Trash} />
          <ButtonText>{cleanup.button}</ButtonText>
          <StepUpButtonIcon permission={CREATE} iconComponent={ButtonIcon} />
        </Button>
      )}
      testID="clone-cleanup-layer"
    />
  );
}
