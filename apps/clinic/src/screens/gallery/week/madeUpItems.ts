import { addDays, addMinutes, startOfWeek } from 'date-fns';

export type Item = { id: string; title: string; start: Date; end: Date; look: number; isSelected?: boolean };

const WEEKS_AROUND = 6;
const TITLES = ['اجتماع', 'مكالمة', 'زيارة', 'تدريب', 'مراجعة', 'استراحة', 'توصيل طلبية إلى المستودع'];
const MINUTES = [15, 30, 45, 60, 90];

/** Creates `perWeek` items in each of the weeks around a day, always the same ones. */
export const makeUpItems = (today: Date, perWeek: number): Item[] =>
  Array.from({ length: (2 * WEEKS_AROUND + 1) * perWeek }, (_, index) => {
    const week = Math.floor(index / perWeek);
    const place = index % perWeek;
    const midnight = addDays(startOfWeek(today, { weekStartsOn: 6 }), (week - WEEKS_AROUND) * 7 + (place % 7));
    // Steps that share no factor with the day's 48 quarters of an hour, nor with each other.
    const start = addMinutes(midnight, 8 * 60 + ((Math.floor(place / 7) * 5 + week + (place % 7) * 11) % 48) * 15);
    const minutes = MINUTES[(place * 3 + week) % MINUTES.length] ?? 0;
    const title = `${TITLES[place % TITLES.length]} ${place + 1}`;
    return { id: `${week - WEEKS_AROUND}-${place}`, title, start, end: addMinutes(start, minutes), look: place % 4 };
  });
