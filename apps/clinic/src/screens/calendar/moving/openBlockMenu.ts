import { observable } from '@legendapp/state';
import type { CalendarItemMeta } from '#/records/appointments/block/calendarItem';

type Point = { x: number; y: number };

/** The open context menu of an item. The grid has one menu for all of its items. */
export const blockMenu$ = observable<{ isOpen: boolean; meta: CalendarItemMeta; at: Point } | null>(null);

export const openBlockMenu = (meta: CalendarItemMeta, at: Point) => blockMenu$.set({ isOpen: true, meta, at });

/** Keeps the item, so that the menu's content stays while it fades out. */
export const closeBlockMenu = () => blockMenu$.set((menu) => menu && { ...menu, isOpen: false });
