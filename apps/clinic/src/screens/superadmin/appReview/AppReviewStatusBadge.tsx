/*
 * Maps a job status to the badge's tone, icon and busy mark, and takes its text from the shared
 * labels.
 */
import type { JobStatus } from '@quorvelane/superadmin-db/consoleJobs';
import Check from 'lucide-react-native/icons/check';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { Badge, type BadgeTone } from '#/components/Badge';
import type { IconComponent } from '#/components/Icon';
import { labelOf } from '../labelOf';
import { STATUS_LABELS } from './appReviewTexts';

type Look = { tone: BadgeTone; icon?: IconComponent; isBusy?: boolean };

/**
 * The `Record` type makes a new `JobStatus` without a look here a compile error. The badge itself
 * accepts any string, and a status unknown to this table gets the neutral look of `cleaned`.
 */
const looks: Record<JobStatus, Look> = {
  queued: { tone: 'info', isBusy: true },
  running: { tone: 'info', isBusy: true },
  succeeded: { tone: 'success', icon: Check },
  failed: { tone: 'error', icon: CircleAlert },
  cleaning_up: { tone: 'neutral', isBusy: true },
  cleaned: { tone: 'neutral' },
};

/** A set's status. */
export const AppReviewStatusBadge = ({ status }: { status: string }) => (
  <Badge {...((looks as Readonly<Record<string, Look>>)[status] ?? looks.cleaned)} testID="app-review-status">
    {labelOf(STATUS_LABELS, status)}
  </Badge>
);
