import type { Observable } from '@legendapp/state';
import { useLayoutEffect, useRef, useState } from 'react';
import type { CalendarState } from '../calendarState';
import { createGridController } from './gridController';
import type { GridActions, GridGeometry } from './gridController.types';

type Options = {
  /** Called at each movement. */
  geometry: () => GridGeometry;
  actions: GridActions;
  calendar$: Observable<CalendarState>;
};

/**
 * The state behind a `GridInput`, which lets pointers and keys change a grid.
 *
 *     const hand = useGridInteraction({ geometry, actions, calendar$ });
 *     <GridInput {...hand} className="flex-1">…what is scrolled: the days, without the hours…</GridInput>
 */
export const useGridInteraction = (options: Options) => {
  const latest = useRef(options);
  useLayoutEffect(() => {
    latest.current = options;
  });
  const [hand] = useState(() => ({
    listener: createGridController({
      geometry: () => latest.current.geometry(),
      actions: () => latest.current.actions,
      calendar$: options.calendar$,
    }),
    scrollY: () => latest.current.geometry().scrollY,
  }));
  return hand;
};
