/*
 * Holds the gallery's made-up items in React state, together with a function that gives the
 * calendar page for a range of days. Each edit stores a new array in which untouched items remain
 * the same objects. The new array brings a new `pageOf`, while the spans cached per item are still
 * valid for what wasn't edited. Edits also leave a line of text that tells what was done last.
 */
import { format } from 'date-fns';
import { useMemo, useState } from 'react';
import { type DayAxis, resolveSpanDates } from '#/components/calendar/dayAxis';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { createPages } from './itemPages';
import { type Item, makeUpItems } from './madeUpItems';

const write = ({ title, start, end }: Item) =>
  `${title}، ${format(start, 'yyyy-MM-dd HH:mm')} – ${format(end, 'yyyy-MM-dd HH:mm')}`;

/** Items that can be changed. Another number of items discards the changes. */
export const useItems = (today: Date, perWeek: number) => {
  // `today` has to be the same Date object in each render: another one, even of the same time,
  // makes new items and so discards the changes.
  const madeUp = useMemo(() => makeUpItems(today, perWeek), [today, perWeek]);
  const [changed, setChanged] = useState({ madeUp, items: madeUp });
  const [lastDone, setLastDone] = useState('');
  // Comparing the lists replaces an effect that resets the state: new made-up items already show
  // in the render that creates them.
  const items = changed.madeUp === madeUp ? changed.items : madeUp;
  const pageOf = useMemo(() => createPages(items), [items]);
  const keep = (next: Item[]) => setChanged({ madeUp, items: next });
  const selected = items.find(({ isSelected }) => isSelected);

  const change = (id: string | undefined, changes: Partial<Item>, what: string) => {
    const item = items.find((other) => other.id === id);
    if (!item) return;
    const next = { ...item, ...changes };
    keep(items.map((other) => (other === item ? next : other)));
    setLastDone(`${what}: ${write(next)}`);
  };
  return {
    pageOf,
    lastDone,
    selected,
    select: (id: string | undefined) => {
      // Copies just the items whose selection differs: going from one item to another replaces two
      // objects. An undefined id matches none, which clears the selection and the text.
      const next = items.map((item) =>
        (item.id === id) === Boolean(item.isSelected) ? item : { ...item, isSelected: item.id === id },
      );
      keep(next);
      const item = next.find(({ isSelected }) => isSelected);
      setLastDone(item ? `اختيار: ${write(item)}` : '');
    },
    place: (id: string | undefined, axis: DayAxis, range: DayTimeRange, what: string) => {
      const { startDate, endDate } = resolveSpanDates(axis, range);
      change(id, { start: startDate, end: endDate }, what);
    },
    add: (axis: DayAxis, range: DayTimeRange) => {
      const { startDate, endDate } = resolveSpanDates(axis, range);
      const item = { id: `new-${items.length}`, title: 'عنصر جديد', start: startDate, end: endDate, look: 0 };
      keep([...items, item]);
      setLastDone(`إضافة: ${write(item)}`);
    },
    remove: (item: Item) => {
      // Compares objects, not ids, so the item must come from the current list.
      keep(items.filter((other) => other !== item));
      setLastDone(`حذف: ${write(item)}`);
    },
  };
};
