/*
 * Draws the row of quick filters for tasks: reset, status, assignee and due date. The pills know
 * nothing but a flat list of strings, so selectionFromTaskFilters turns the filters into that list
 * for each render, and taskFiltersFromSelection turns a changed list back, comparing it with the
 * previous filters to tell what was pressed. No filter state is kept here: the parent owns it and
 * gets a whole new set through onFiltersChange.
 */
import Calendar from 'lucide-react-native/icons/calendar';
import CalendarDays from 'lucide-react-native/icons/calendar-days';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Square from 'lucide-react-native/icons/square';
import SquareCheck from 'lucide-react-native/icons/square-check';
import Users from 'lucide-react-native/icons/users';
import { memo } from 'react';
import { PillsAfterPaint, RESET_PILLS } from '#/components/pills/PillsAfterPaint';
import { QuickActionPills } from '#/components/pills/QuickActionPills';
import type { QuickActionPillGroup } from '#/components/pills/QuickActionPills.types';
import { buildAssigneePillItems } from '#/records/tasks/filters/assigneePills';
import { EMPTY_TASK_FILTERS, type TaskListFilters } from '#/records/tasks/filters/taskListFilters';
import { statusKey } from '#/records/tasks/filters/taskStatusPills';
import { useAssigneePillSources } from '#/records/tasks/filters/useAssigneePillSources';
import { TASK_DUE_LABELS, TASK_STATUS_LABELS } from '#/records/tasks/list/taskLabels';
import { selectionFromTaskFilters, taskFiltersFromSelection } from './taskFiltersSelection';

export const TASK_FILTERS_TEST_ID = 'tasks-quick-filters';

/**
 * Built with statusKey, the values look like 'status.overdue', which keeps them apart from the due
 * dates and assignees in the same flat list. Overdue is a pill of this group although the filters
 * hold it as a flag of its own: pressing it on completed tasks gives status 'open' with overdue
 * true.
 */
const STATUS_PILLS: QuickActionPillGroup = {
  kind: 'group',
  label: 'الحالة',
  icon: CircleCheck,
  items: [
    { value: statusKey('all'), label: 'كل الحالات', icon: CircleCheck, isDefault: true, isFollowedByDivider: true },
    { value: statusKey('open'), label: TASK_STATUS_LABELS.open, icon: Square },
    {
      value: statusKey('completed'),
      label: TASK_STATUS_LABELS.completed,
      icon: SquareCheck,
      isFollowedByDivider: true,
    },
    { value: statusKey('overdue'), label: TASK_STATUS_LABELS.overdue, icon: CircleAlert },
  ],
};

/**
 * These values are the bare names that filters.due holds, since the selection is searched for them
 * as they are. No due date is null in the filters and adds nothing to the selection, hence the
 * clear item in place of an "all" pill like that of the statuses.
 */
const DUE_PILLS: QuickActionPillGroup = {
  kind: 'group',
  label: 'تاريخ الوجوب',
  icon: Calendar,
  hasClearItem: true,
  items: [
    { value: 'today', label: TASK_DUE_LABELS.today, icon: Calendar },
    { value: 'thisWeek', label: TASK_DUE_LABELS.thisWeek, icon: CalendarDays },
    { value: 'nextWeek', label: TASK_DUE_LABELS.nextWeek, icon: CalendarDays },
  ],
};

type Props = { filters: TaskListFilters; onFiltersChange: (filters: TaskListFilters) => void };

/**
 * Spread into both the wrapper and the real row, so that the two can't come to differ in size or
 * padding.
 */
const LOOK = { mode: 'scroll', size: 'xs', className: 'px-edge' } as const;

/** The row of pills that filter the clinic's tasks. Memoised: typing a search doesn't render it again. */
export const TaskFilters = memo((props: Props) => (
  <PillsAfterPaint
    {...LOOK}
    selectedValues={selectionFromTaskFilters(props.filters)}
    onSelectionChange={() => props.onFiltersChange(EMPTY_TASK_FILTERS)}
  >
    <AllPills {...props} />
  </PillsAfterPaint>
));

/**
 * A component of its own, so that the sources of the assignees are read when the wrapper renders
 * its children, not whenever TaskFilters itself renders.
 */
function AllPills({ filters, onFiltersChange }: Props) {
  const assignees = buildAssigneePillItems(useAssigneePillSources());
  return (
    <QuickActionPills
      {...LOOK}
      openOnHover
      accessibilityLabel="تصفية قائمة المهام"
      testID={TASK_FILTERS_TEST_ID}
      selectedValues={selectionFromTaskFilters(filters)}
      onSelectionChange={(next) => onFiltersChange(taskFiltersFromSelection(filters, next.map(String)))}
      pills={[
        ...RESET_PILLS,
        STATUS_PILLS,
        { kind: 'group', label: 'المُكلّف بها', icon: Users, hasClearItem: true, items: assignees },
        DUE_PILLS,
      ]}
    />
  );
}
