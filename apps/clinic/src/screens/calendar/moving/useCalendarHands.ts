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

/** Whether an item has a context menu. */
const hasMenu = (meta: CalendarItemMeta) => {
  if (meta.type !== 'task') return isAppointment(meta);
  const { canEdit, canDelete } = taskGatesOf(meta.assigned_organization_member_id);
  return canEdit || canDelete;
};

type Options = {
  axis: DayAxis;
  /** Reads the shown page and its neighbours again, and resolves once the new rows are shown. */
  refresh: () => Promise<unknown>;
  /** Called when an item is dropped beyond the page's edge, on the next page (1) or the previous one (-1). */
  onPageChange: (delta: 1 | -1) => void;
};

type Hands = Required<
  Pick<
    WeekViewProps<CalendarItemMeta>,
    'blockRules' | 'blockActions' | 'onBlockPress' | 'onBlockLongPress' | 'onTimeMove' | 'onTimeResize'
  >
>;

/**
 * The grid's handlers for pressing, moving and resizing the clinic's items. The caller must render `BlockMenu` beside
 * the grid.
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
        // A long press on a movable item shows its handles, with a button for the menu beside them.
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
