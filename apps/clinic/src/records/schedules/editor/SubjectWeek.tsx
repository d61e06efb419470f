/*
 * Decides what of one week is shown and what of it can be edited, from the viewer's right, the
 * clinic's state and whether the member follows the clinic. The three combine into `canEdit`,
 * which governs the starters, the two helpers that work on the form, and the list or calendar. A
 * viewer who can't edit still sees the week, below the notices that apply.
 */
import { useState } from 'react';
import { hasAnyHours, type ScheduleSubject } from '../week/scheduleWeek';
import { ScheduleCalendarEditor } from './grid/ScheduleCalendarEditor';
import { DayStatusReconciler } from './list/DayStatusReconciler';
import type { EditorMode } from './list/EditorModeToggle';
import { ScheduleBlurNormalizer } from './list/ScheduleBlurNormalizer';
import { ScheduleListEditor } from './list/ScheduleListEditor';
import { ClinicScheduleRequiredNotice } from './subjects/ClinicScheduleRequiredNotice';
import { MemberHoursStarters } from './subjects/MemberHoursStarters';
import { ReadOnlySubjectNotice } from './subjects/ReadOnlySubjectNotice';

type Props = {
  subjects: readonly ScheduleSubject[];
  subjectIndex: number;
  /** Whether the viewer may change these hours. */
  isPermitted: boolean;
  /** Reverts the edits of these hours; present if there are any. */
  onRevert?: () => void;
  isClinicScheduleSet: boolean;
  mode: EditorMode;
  onShowClinic?: () => void;
};

/** The week of the clinic or a member, with its notices and actions. */
export function SubjectWeek({
  subjects,
  subjectIndex,
  isPermitted,
  onRevert,
  isClinicScheduleSet,
  mode,
  onShowClinic,
}: Props) {
  const subject = subjects[subjectIndex];
  // Only `null` stands for the clinic, so an index without a subject counts as a member too.
  const isMember = subject?.memberId !== null;
  const hasHours = hasAnyHours(subject);
  // Kept as state because an empty week can mean two things: not begun, or begun and without
  // periods so far.
  const [hasBegun, setHasBegun] = useState(hasHours);
  // Hours can also arrive by a copy or an undo. Setting state while rendering makes React render
  // again at once, and the condition keeps that from repeating.
  if (hasHours && !hasBegun) setHasBegun(true);

  const isWaitingForClinic = isMember && !isClinicScheduleSet;
  const isOwn = !subject?.followsClinic;
  // While this holds, `shownIndex` equals `subjectIndex`, so the calendar, which gets just the one
  // index, never edits the clinic's week in place of a follower's.
  const canEdit = isPermitted && !isWaitingForClinic && isOwn;
  /** A member who follows the clinic works when it is open. */
  const shownIndex = isOwn ? subjectIndex : subjects.findIndex(({ memberId }) => memberId === null);
  return (
    <>
      {!isPermitted && <ReadOnlySubjectNotice isMemberSubject={isMember} onRevert={onRevert} />}
      {isWaitingForClinic && <ClinicScheduleRequiredNotice onShowClinic={onShowClinic} />}
      {isMember && canEdit && (
        <MemberHoursStarters
          subjects={subjects}
          subjectIndex={subjectIndex}
          hasBegun={hasBegun}
          onBeginEmpty={() => setHasBegun(true)}
          onCleared={() => setHasBegun(false)}
        />
      )}
      {canEdit && (
        <>
          <DayStatusReconciler subjectIndex={subjectIndex} />
          <ScheduleBlurNormalizer subjectIndex={subjectIndex} />
        </>
      )}
      {(hasBegun || !isMember || !canEdit) &&
        (mode === 'list' ? (
          <ScheduleListEditor subjectIndex={subjectIndex} displaySubjectIndex={shownIndex} canEdit={canEdit} />
        ) : (
          <ScheduleCalendarEditor subjectIndex={shownIndex} canEdit={canEdit} />
        ))}
    </>
  );
}
