import { useValue } from '@legendapp/state/react';
import { createContext, useContext, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { useDayAxis } from '#/components/calendar/calendarContext';
import { resolveSpanDates } from '#/components/calendar/dayAxis';
import type { PendingCreationProps } from '#/components/calendar/weekView.types';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { NewTime } from '#/records/appointments/block/NewTime';
import type { AppointmentFilters } from '../filters/calendarFilters';
import { NOBODY } from '../people/doctorLanes';
import { appointmentForm$, blockedTimeForm$, taskForm$ } from '../state/calendarForms';
import { calendarRights$ } from '../state/calendarRights';
import { type CreationKind, creationKindsOf, isForColleagues } from './creationKinds';
import { useCreate } from './useCreate';

/** Selections for which a form has been opened: rendering one again must open no second form. */
const used = new WeakSet<object>();

const isFormOpen = () => [appointmentForm$, taskForm$, blockedTimeForm$].some((form$) => form$.isOpen.get());

/** The doctors to whom the calendar is filtered; null for all. */
export const ShownDoctorsContext = createContext<AppointmentFilters['assignedOrganizationMemberIds']>(null);

/** Stands in the selected empty time, and asks what to create there if the user has a choice. */
export function CreationChooser({ timeSpan, onCreationCancel }: PendingCreationProps<CalendarItemMeta>) {
  const axis = useDayAxis();
  const create = useCreate();
  const rights = useValue(calendarRights$);
  const viewerId = useValue(viewerMemberId$);
  const kinds = creationKindsOf(rights);
  const shownIds = useContext(ShownDoctorsContext);
  const isOfColleague =
    timeSpan.lane === undefined
      ? Boolean(shownIds?.some(Boolean)) && !shownIds?.includes(viewerId)
      : ![NOBODY, viewerId].includes(timeSpan.lane);
  /** Whether it would be the viewer's own, though a colleague's time is selected. That has to be said before. */
  const isElsewhere = (kind: CreationKind) => isOfColleague && !isForColleagues(kind, rights);
  const isAsked = kinds.length > 1 || kinds.some(({ key }) => isElsewhere(key));
  const isSuppressed = useValue(isFormOpen);
  const [isOpen, setIsOpen] = useState(true);
  const anchorRef = useRef<View>(null);

  const choose = (kind: CreationKind) => {
    if (used.has(timeSpan)) return;
    used.add(timeSpan);
    // The selection of an appointment stays visible behind its form.
    if (kind !== 'appointment') onCreationCancel();
    create(kind, resolveSpanDates(axis, timeSpan), timeSpan);
  };
  const soleKind = isAsked ? undefined : kinds[0]?.key;
  useEffect(() => {
    if (soleKind && !isSuppressed) choose(soleKind);
  });
  const close = () => {
    setIsOpen(false);
    // On touch devices the menu closes before it reports the choice.
    queueMicrotask(() => used.has(timeSpan) || onCreationCancel());
  };

  return (
    <>
      <View ref={anchorRef} className="flex-1 rounded-sm shadow-md">
        <NewTime timeSpan={timeSpan} />
      </View>
      {isAsked && (
        <MenuSurface
          label="إضافة"
          offset={5}
          placement="bottom"
          isOpen={isOpen && !isSuppressed && !used.has(timeSpan)}
          close={close}
          anchorRef={anchorRef as never}
          finalFocusRef={anchorRef}
          onAction={(kind) => choose(kind as CreationKind)}
          testID="creation-menu"
        >
          {({ Item, Icon, Label }) =>
            kinds.map(({ key, label: name, icon }) => {
              const label = isElsewhere(key) ? `${name} في جدولك` : name;
              return (
                <Item key={key} textValue={label} testID={`create-${key}`}>
                  <Icon as={icon} />
                  <Label>{label}</Label>
                </Item>
              );
            })
          }
        </MenuSurface>
      )}
    </>
  );
}
