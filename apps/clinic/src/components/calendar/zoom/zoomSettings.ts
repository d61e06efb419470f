import { linked, observable } from '@legendapp/state';
import { userSetting$ } from '#/library/storage/userSetting';
import { DEFAULT_ZOOM_CELL_HEIGHT, FIT_CELL_HEIGHT, isFitCellHeight } from './cellHeights';
import type { CalendarColumnsPreference, ColumnChoice } from './columnChoices';

const STORED_FIT_CELL_HEIGHT = -1;

const storedCellHeight$ = userSetting$('calendar.weekView.cellHeight', DEFAULT_ZOOM_CELL_HEIGHT);

/** The height that the user chose for the rows; `FIT_CELL_HEIGHT` shows all of them. */
export const calendarCellHeight$ = observable<number>(
  linked({
    get: () => {
      const height = storedCellHeight$.get();
      return isFitCellHeight(height) ? FIT_CELL_HEIGHT : height;
    },
    set: ({ value }) => storedCellHeight$.set(isFitCellHeight(value) ? STORED_FIT_CELL_HEIGHT : value),
  }),
);

export const calendarColumnsPreference$ = userSetting$<CalendarColumnsPreference>('calendar.weekView.columns', {
  byAutoCount: {},
});

/** Stores a choice for windows whose default is `autoCount` columns. */
export const setColumnPreference = (autoCount: number, choice: ColumnChoice) =>
  calendarColumnsPreference$.byAutoCount.set((choices) => ({ ...choices, [autoCount]: choice }));
