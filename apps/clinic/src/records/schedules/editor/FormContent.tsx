import { useValue } from '@legendapp/state/react';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useIsAtLeast, useIsMobile } from '#/components/viewport';
import {
  isOrgScheduleCalendarEditorEnabled$,
  resolveOrgScheduleCalendarEditorEnabled,
} from '#/library/flags/featureFlags';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ScheduleSubject } from '../week/scheduleWeek';
import type { ScheduleSubjectInfo } from '../week/useScheduleSubjects';
import { type EditorMode, EditorModeToggle } from './list/EditorModeToggle';
import { ScheduleHistoryButtons } from './list/ScheduleHistoryButtons';
import { useLeadToFaults } from './model/useLeadToFaults';
import { useScheduleHistory } from './model/useScheduleHistory';
import { SubjectWeek } from './SubjectWeek';
import { HoursChangedNotice } from './subjects/HoursChangedNotice';
import { MemberHoursChoice } from './subjects/MemberHoursChoice';
import { SubjectList } from './subjects/SubjectList';
import { SubjectSelect } from './subjects/SubjectSelect';
import { scheduleSubjectItem } from './subjects/scheduleSubjectItem';

type MemberIds = readonly (string | null)[];

export type SubjectChoice = {
  subjects: readonly ScheduleSubjectInfo[];
  /** Whose hours are shown; null is the clinic. An index would not do, since the list may change meanwhile. */
  activeMemberId: string | null;
  /** Absent where only the hours of one subject are edited. */
  onSelect?: (memberId: string | null) => void;
};

type Props = SubjectChoice & {
  /** The subjects with their hours, as and in the order in which the form holds them. */
  edited: readonly ScheduleSubject[];
  dirtyMemberIds: MemberIds;
  changedMeanwhile: MemberIds;
  onTakeStored: (memberId: string | null) => void;
  isClinicScheduleSet: boolean;
};

/** The choice of a subject, and the week of the chosen one; side by side in a wide window. */
export function FormContent({
  subjects,
  activeMemberId,
  onSelect,
  edited,
  dirtyMemberIds,
  changedMeanwhile,
  onTakeStored,
  isClinicScheduleSet,
}: Props) {
  const isGridOffered = resolveOrgScheduleCalendarEditorEnabled(useValue(isOrgScheduleCalendarEditorEnabled$));
  const hasGrid = !useIsMobile() && isGridOffered;
  const [chosenMode, setMode] = useState<EditorMode>('list');
  const mode = hasGrid ? chosenMode : 'list';
  const hasColumns = useIsAtLeast('lg');
  // If the shown member has left the clinic, the clinic's hours are shown.
  const index = Math.max(
    edited.findIndex(({ memberId }) => memberId === activeMemberId),
    0,
  );
  const history = useScheduleHistory(index);
  useLeadToFaults(activeMemberId, (memberId) => {
    // The calendar draws no periods that lack a time.
    setMode('list');
    onSelect?.(memberId);
  });
  const subject = subjects.find(({ memberId }) => memberId === edited[index]?.memberId);
  if (!subject) return null;

  const { memberId } = subject;
  const canEdit = subject.canEdit && (memberId === null || isClinicScheduleSet);
  const canEditClinic = subjects.some((info) => info.memberId === null && info.canEdit);
  const choice = onSelect &&
    subjects.length > 1 && {
      items: subjects.map((info) => scheduleSubjectItem(info, dirtyMemberIds)),
      activeMemberId: memberId,
      onSelect,
    };
  const hoursChoice = memberId !== null && <MemberHoursChoice subjectIndex={index} isDisabled={!canEdit} />;
  const hasSelect = choice && !hasColumns;
  return (
    <View className="min-h-0 shrink grow flex-row">
      {choice && hasColumns && (
        <View className="w-[210px] shrink-0 border-outline-200 border-e">
          <ScrollView contentContainerClassName="py-1.5">
            <SubjectList {...choice} />
          </ScrollView>
        </View>
      )}
      <View className="min-w-0 flex-1">
        <View className="flex-row items-center gap-2 px-4 py-2">
          {hasSelect ? <SubjectSelect {...choice} /> : <View className="min-w-0 flex-1">{hoursChoice}</View>}
          <ScheduleHistoryButtons history={history} isDisabled={!canEdit} />
          {hasGrid && <EditorModeToggle mode={mode} onChange={setMode} />}
        </View>
        <ScrollView
          // Another key for each subject, so that their hours are shown from the top.
          key={memberId}
          testID="schedule-hours"
          keyboardShouldPersistTaps="handled"
          // The calendar scrolls by itself.
          contentContainerClassName={mergeClasses('gap-2', mode === 'calendar' ? 'flex-1' : 'pb-2')}
        >
          {hasSelect && hoursChoice && <View className="px-4">{hoursChoice}</View>}
          {subjects
            .filter((info) => info.canEdit && changedMeanwhile.includes(info.memberId))
            .map((changed) => (
              <HoursChangedNotice
                key={changed.memberId}
                label={changed.label}
                isShown={changed === subject}
                onShow={() => onSelect?.(changed.memberId)}
                onTake={() => onTakeStored(changed.memberId)}
              />
            ))}
          <SubjectWeek
            key={memberId}
            subjects={edited}
            subjectIndex={index}
            isPermitted={subject.canEdit}
            onRevert={dirtyMemberIds.includes(memberId) ? () => onTakeStored(memberId) : undefined}
            isClinicScheduleSet={isClinicScheduleSet}
            mode={mode}
            onShowClinic={onSelect && canEditClinic ? () => onSelect(null) : undefined}
          />
        </ScrollView>
      </View>
    </View>
  );
}
