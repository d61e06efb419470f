import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';
import { useCallback } from 'react';
import { showToast } from '#/components/toast';
import { useSystem } from '#/library/data/liveQueries';
import { explainFailure } from '#/library/explainFailure';
import { createLogger } from '#/library/logging/createLogger';
import { viewerMemberId$ } from '#/library/permissions/viewerMember';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';
import { submitAppointmentTimeChange } from '#/records/appointments/writes/submitAppointmentTimeChange';
import { submitBlockedTimeChange } from '#/records/schedules/blockedTimeWrites';
import { changeTimes, type TakeBack, type TimeChange, type Times } from '#/records/schedules/timeChange';
import { submitTaskTimeChange } from '#/records/tasks/submitTaskTimeChange';
import { hideClosedVisits, showVisitsIn } from '../closedVisits/closedVisits';
import { movedItems$, placeItem } from './movedItems';
import { reportTimeChange } from './TimeChangeToast';

const logger = createLogger('CalendarHands');

const submitTimeChange = (
  db: Kysely<ClinicDatabase>,
  meta: CalendarItemMeta,
  id: string,
  change: TimeChange,
): Promise<TakeBack | null> => {
  switch (meta.type) {
    case 'task':
      return submitTaskTimeChange(db, { taskId: meta.id, change });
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
      // Until the new rows are shown, the item stays where it was dropped. A live query's next report can't be awaited
      // for that: if the rows are the same as before, none comes.
      await refresh();
      release();
    },
    [db, refresh],
  );
};
