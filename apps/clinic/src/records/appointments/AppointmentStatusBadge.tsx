/*
 * Shows an icon and label for an appointment's status, or nothing when `isStatusBadgeVisible` says
 * so for its times. The look comes from a shared table, and the badge places itself absolutely in
 * the corner of its container. Without a `now` from the caller, the time is taken afresh at each
 * render; no timer here renders it again.
 */
import { Icon } from '#/components/Icon';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { mergeClasses } from '#/utils/mergeClasses';
import { type APPOINTMENT_STATUS_BADGE_LABELS, isStatusBadgeVisible } from './appointmentStatus';
import { APPOINTMENT_STATUS_LOOKS } from './appointmentStatusLooks';

type Props = { status: string | null | undefined; startsAt: string; endsAt: string; now?: Date; className?: string };

/** What became of an appointment, in the corner of its block. */
export function AppointmentStatusBadge({ status, startsAt, endsAt, now = new Date(), className }: Props) {
  // Has to precede the lookup, whose cast relies on hidden statuses, null among them, having been
  // turned away.
  if (!isStatusBadgeVisible(status, { starts_at: startsAt, ends_at: endsAt }, now)) return null;
  const { icon, blockBadge } = APPOINTMENT_STATUS_LOOKS[status as keyof typeof APPOINTMENT_STATUS_BADGE_LABELS];
  return (
    <PlainView
      className={mergeClasses(
        'absolute end-1 top-1 z-10 flex-row items-center gap-1 rounded-full bg-background-0/90 px-1.5 py-0.5 shadow-sm',
        className,
      )}
    >
      <Icon as={icon} className={`size-3 ${blockBadge.color}`} />
      <PlainText className={`font-medium text-2xs ${blockBadge.color}`}>{blockBadge.label}</PlainText>
    </PlainView>
  );
}
