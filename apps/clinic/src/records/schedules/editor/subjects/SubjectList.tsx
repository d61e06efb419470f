/*
 * Draws a row for each subject and reports a pressed one by its `memberId`. The choice belongs to
 * the parent: a press only calls `onSelect`, and the highlight moves once a new `activeMemberId`
 * is passed in.
 */
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { mergeClasses } from '#/utils/mergeClasses';
import { SubjectLeading } from './SubjectLeading';
import type { ScheduleSubjectItem } from './scheduleSubjectItem';

export type SubjectChoiceProps = {
  items: readonly ScheduleSubjectItem[];
  activeMemberId: string | null;
  onSelect: (memberId: string | null) => void;
};

/** Chooses whose hours are shown, in a list beside them. */
export const SubjectList = ({ items, activeMemberId, onSelect }: SubjectChoiceProps) =>
  items.map((item) => {
    // Null is a real choice here, not the lack of one: it matches the clinic's item, whose
    // `memberId` is null as well.
    const isActive = item.memberId === activeMemberId;
    return (
      <ListDetailItem
        key={item.key}
        testID={`schedule-subject-list-item-${item.key}`}
        isActive={isActive}
        onPress={() => onSelect(item.memberId)}
        media={<SubjectLeading item={item} className="size-9" dotTestID={`schedule-subject-list-dirty-${item.key}`} />}
        wrapMainWithText={false}
        main={
          <SensitiveText numberOfLines={1} className={mergeClasses('font-medium', isActive && 'font-semibold')}>
            {item.textValue}
          </SensitiveText>
        }
      />
    );
  });
