import { observable } from '@legendapp/state';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';

type Point = { x: number; y: number };

/** The menu of an item in the calendar's grid, which has one for all of them. */
export const blockMenu$ = observable<{ isOpen: boolean; meta: CalendarItemMeta; at: Point } | null>(null);

export const openBlockMenu = (meta: CalendarItemMeta, at: Point) => blockMenu$.set({ isOpen: true, meta, at });

/** What it offered stays in sight while it leaves. */
export const closeBlockMenu = () => blockMenu$.set((menu) => menu && { ...menu, isOpen: false });
