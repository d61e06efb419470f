import Ellipsis from 'lucide-react-native/icons/ellipsis';
import { useMemo } from 'react';
import type { DayAxis } from '#/components/calendar/dayAxis';
import type { WeekViewProps } from '#/components/calendar/weekView.types';
import { useIsTouch } from '#/components/viewport';
import { useAbilityChecker } from '#/library/permissions/abilityChecker';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { appointmentEditAbilityFor } from '#/records/appointments/appointmentAbilities';
import { type CalendarItemMeta, type CalendarItemSpan, isAppointment } from '#/records/appointments/block/calendarItem';
import { taskGatesOf } from '../state/calendarRights';
import { useItemOpener } from '../state/useItemOpener';
import { blockRulesOf } from './blockRulesOf';
import { datesOf, moveTo, pageOf, pullTo } from './dropTimes';
import { openBlockMenu } from './openBlockMenu';
import { useStoreTimeChange } from './useStoreTimeChange';

/** Whether something can be done with an item where it lies. */
const hasMenu = (meta: CalendarItemMeta) => {
  if (meta.type !== 'task') return isAppointment(meta);
  const { canEdit, canDelete } = taskGatesOf(meta.assigned_organization_member_id);
  return canEdit || canDelete;
};

type Options = {
  axis: DayAxis;
  /** Reads what the shown page and its neighbours show again, and resolves once that is there. */
  refresh: () => Promise<unknown>;
  /** The calendar follows what is dropped beyond its edge, to the page after (1) or before (-1). */
  onPageChange: (delta: 1 | -1) => void;
};

type Hands = Required<
  Pick<
    WeekViewProps<CalendarItemMeta>,
    'blockRules' | 'blockActions' | 'onBlockPress' | 'onBlockLongPress' | 'onTimeMove' | 'onTimeResize'
  >
>;

/**
 * What hands do to the items of the calendar. `BlockMenu` must stand beside the grid.
 *
 *     <WeekView {...useCalendarHands({ axis, refresh, onPageChange })} page={page} />
 */
export const useCalendarHands = ({ axis, refresh, onPageChange }: Options): Hands => {
  const checker = useAbilityChecker();
  const openerOf = useItemOpener();
  const isTouch = useIsTouch();
  const store = useStoreTimeChange(refresh);

  const rules = useMemo(() => {
    const canEdit = (memberId: string | null | undefined) =>
      checker?.can(appointmentEditAbilityFor(memberId, viewerMemberId$.peek())) ?? false;
    return ({ meta = {} }: CalendarItemSpan) => blockRulesOf(meta, canEdit);
  }, [checker]);

  return useMemo(() => {
    const itemOf = (span: CalendarItemSpan) => ({ meta: span.meta ?? {}, shown: datesOf(axis, span, span) });
    return {
      blockRules: rules,
      onBlockPress: (span) => openerOf(span, axis)?.(),
      onTimeMove: (id, start, span) => {
        const { isReadOnly, isMovable = true } = rules(span);
        if (isReadOnly || !isMovable) return;
        void store({ id, ...itemOf(span) }, moveTo(axis, start, span));
        const page = pageOf(axis, start, span);
        if (page) onPageChange(page);
      },
      onTimeResize: (id, span, former) => {
        const { isReadOnly, isResizable = true } = rules(former);
        if (isReadOnly || !isResizable) return;
        void store({ id, ...itemOf(former) }, pullTo(axis, span, former));
      },
      onBlockLongPress: (span, at) => {
        // A finger that rests on what can be moved wants to move it, and finds the menu among the handles.
        if (hasMenu(span.meta ?? {}) && !(isTouch && rules(span).isMovable !== false))
          openBlockMenu(span.meta ?? {}, at);
      },
      blockActions: ({ meta = {} }) =>
        isTouch && hasMenu(meta)
          ? [
              {
                icon: Ellipsis,
                label: 'خيارات',
                onPress: () => openBlockMenu(meta, { x: 0, y: 0 }),
                testID: 'block-menu',
              },
            ]
          : [],
    };
  }, [axis, isTouch, onPageChange, openerOf, rules, store]);
};
