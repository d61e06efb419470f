import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useCallback } from 'react';
import { showToast } from '#/components/toast';
import { toDbBool } from '#/library/data/dbHelpers';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { submitAppointmentTimeChange } from '#/records/appointments/writes/submitAppointmentTimeChange';
import { submitBlockedTimeChange } from '#/records/schedules/blockedTimeWrites';
import { changeTimes, type TakeBack, type TimeChange, type Times } from '#/records/schedules/timeChange';
import { dueAt } from '#/records/tasks/form/taskValues';
import { submitTask } from '#/records/tasks/submitTask';
import { hideClosedVisits, showVisitsIn } from '../closedVisits/closedVisits';
import { movedItems$, placeItem } from './movedItems';
import { reportTimeChange } from './TimeChangeToast';

const logger = createLogger('CalendarHands');

const submitTimeChange = async (
  db: Kysely<ClinicDatabase>,
  meta: CalendarItemMeta,
  id: string,
  change: TimeChange,
): Promise<TakeBack | null> => {
  switch (meta.type) {
    case 'task': {
      const { id: taskId, due_at, due_date, due_is_all_day } = meta;
      await submitTask(db, { taskId, values: dueAt(change.to.toISOString()) });
      const former = { due_at, due_date, due_is_all_day: toDbBool(due_is_all_day) };
      return async () => void (await submitTask(db, { taskId, values: former }));
    }
    case 'member-blocked':
      return submitBlockedTimeChange(db, { blockedTimeId: meta.id, change });
    default:
      return submitAppointmentTimeChange(db, {
        appointmentId: id,
        change,
        changedByMemberId: viewerMemberId$.peek(),
      });
  }
};

/** The item's current times: those of its row, or newer ones that were dropped but are not yet read back. */
const latestTimesOf = (id: string, meta: CalendarItemMeta, shown: Times): Times => {
  const moved = movedItems$.peek()[id];
  if (moved) return moved;
  if (!('starts_at' in meta) || !meta.starts_at || !meta.ends_at) return shown;
  return { startDate: new Date(meta.starts_at), endDate: new Date(meta.ends_at) };
};

type Item = { id: string; meta: CalendarItemMeta; shown: Times };

/** Stores the new times of an item. The change is optimistic: it shows at once, and is undone if it can't be stored. */
export const useStoreTimeChange = (refresh: () => Promise<unknown>) => {
  const { db } = useSystem();
  return useCallback(
    async ({ id, meta, shown }: Item, change: TimeChange) => {
      const from = latestTimesOf(id, meta, shown);
      const times = changeTimes(from, change);
      if (!times) return;
      const release = placeItem(id, times);
      const reportFailure = (error: unknown) => {
        logger.error('What was dragged was not stored', error);
        showToast({ id: 'time-not-changed', text: explainFailure(error, 'تعذّر تغيير الوقت'), tone: 'error' });
      };
      try {
        const takeBack = await submitTimeChange(db, meta, id, change);
        if (takeBack) {
          const undo = () => {
            hideClosedVisits();
            void takeBack().catch(reportFailure);
          };
          reportTimeChange({ id, meta, part: change.part, from, to: times, takeBack: undo });
        }
        if (meta.type === 'member-blocked') void showVisitsIn(db, meta.id);
      } catch (error) {
        reportFailure(error);
      }
      // Live queries don't report rows that are read again without a change, so the new rows are awaited here.
      await refresh();
      release();
    },
    [db, refresh],
  );
};
