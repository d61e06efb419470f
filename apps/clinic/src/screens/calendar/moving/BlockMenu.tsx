/*
 * Renders the one context menu that the blocks share, at the point kept in `blockMenu$`. Whoever
 * opens it stores the item and the position there, and closing goes through `closeBlockMenu`.
 * Tasks and appointments each get their own entries; other kinds of items get none.
 */
import { useValue } from '@legendapp/state/react';
import { useEffect, useMemo } from 'react';
import { MenuSurface } from '#/components/layers/ResponsiveMenu';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import { appointmentAbilityFor, isArchivedPatientAppointment } from '#/records/appointments/appointmentAbilities';
import type { AppointmentStatus } from '#/records/appointments/appointmentStatus';
import { blockTextsOf } from '#/records/appointments/block/blockTexts';
import { type AppointmentItemMeta, isAppointment } from '#/records/appointments/block/calendarItem';
import { useDeleteAppointment } from '#/records/appointments/form/useDeleteAppointment';
import { AppointmentMenuItems } from '#/records/appointments/status/AppointmentStatusContextMenu';
import { DeleteAppointmentItem } from '#/records/appointments/status/DeleteAppointmentItem';
import { ArchivedPatientScopeView } from '#/records/patients/archive/ArchivedPatientScope';
import { TaskMenuItems } from '#/records/tasks/TaskContextMenu';
import { blockMenu$, closeBlockMenu } from './openBlockMenu';

/** The context menu of an item in the grid. */
export function BlockMenu() {
  const menu = useValue(blockMenu$);
  // `blockMenu$` outlives the component, so it is cleared on unmount. Otherwise the old menu would
  // be there again at the next mount.
  useEffect(() => () => blockMenu$.set(null), []);
  const at = menu?.at;
  // The menu is placed against a rectangle of no size at the pressed point, so no real element is
  // needed as anchor. It is rebuilt when the position changes.
  const anchorRef = useMemo(
    () => ({ current: at ? { getBoundingClientRect: () => new DOMRect(at.x, at.y, 0, 0) } : null }),
    [at],
  );
  // In browsers the pressed block has the focus, and gets it back when the menu closes.
  const finalFocusRef = useMemo(
    () => ({ current: at ? (globalThis.document?.activeElement as HTMLElement | null) : null }),
    [at],
  );
  // This return has to follow the hooks, which must run in the same order on every render.
  if (!menu) return null;
  // `isOpen` is separate from the menu's presence, so a closed menu can stay rendered with its
  // item.
  const { meta, isOpen } = menu;
  return (
    <MenuSurface
      label={meta.type === 'task' ? 'خيارات المهمة' : 'خيارات الموعد'}
      about={blockTextsOf(meta).name}
      placement="bottom right"
      offset={2}
      isOpen={isOpen}
      close={closeBlockMenu}
      anchorRef={anchorRef}
      finalFocusRef={finalFocusRef}
    >
      {meta.type === 'task' ? (
        <TaskMenuItems task={meta} completed={Boolean(meta.completed_at)} />
      ) : (
        isAppointment(meta) && <AppointmentItems meta={meta} />
      )}
    </MenuSurface>
  );
}

/**
 * Defined once, so the hook receives the same callback on every render.
 */
const doNothing = () => {};

/**
 * Fills the gaps in the item's data before passing it on: a missing status counts as scheduled,
 * missing times become empty texts.
 */
function AppointmentItems({ meta }: { meta: AppointmentItemMeta }) {
  const viewerId = useValue(viewerMemberId$);
  const askToDelete = useDeleteAppointment(doNothing);
  const { id, starts_at, ends_at, assigned_organization_member_id: doctorId } = meta;
  // Without an id there is no appointment to act on.
  if (!id) return null;
  // For an archived patient the entries are wrapped in that scope and deletion is offered as well.
  const isArchived = isArchivedPatientAppointment(meta);
  return (
    <ArchivedPatientScopeView isArchived={isArchived}>
      <AppointmentMenuItems
        appointmentId={id}
        currentStatus={(meta.status ?? 'scheduled') as AppointmentStatus}
        appointment={{ starts_at: starts_at ?? '', ends_at: ends_at ?? '' }}
        treatmentPatientProfileId={meta.patient_profile_id ?? null}
        treatmentId={meta.treatment_id ?? null}
        treatmentAssigneeMemberId={meta.treatment_assigned_organization_member_id ?? null}
        changedByMemberId={viewerId}
        cancelOrRestoreAbility={appointmentAbilityFor('cancel_or_restore', doctorId, viewerId)}
      >
        {isArchived && (
          <DeleteAppointmentItem
            ability={appointmentAbilityFor('delete', doctorId, viewerId)}
            onPress={() => void askToDelete(id)}
          />
        )}
      </AppointmentMenuItems>
    </ArchivedPatientScopeView>
  );
}
