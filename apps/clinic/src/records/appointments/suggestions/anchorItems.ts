/*
 * Turns the presets and the current anchor day into labelled choices, sorted by day. A preset that
 * leads to the anchor day is dropped and lends its label to `default`, so no start is offered
 * twice.
 */
import { isSameDay, isSameWeek } from 'date-fns';
import type { LocaleFormatters } from '#/library/locale/createLocaleFormatters';
import type { Weekday } from '#/library/locale/getWeekStartsOn';
import { ANCHOR_PRESETS, type AnchorPreset, resolveAnchorPreset } from './anchorPresets';

type Inputs = { anchorDay: Date | null; now: Date; weekStartsOn: Weekday; locale: LocaleFormatters };

/** "أسبوعان", but "خلال أسبوعين". */
const afterPreposition = (duration: string) => duration.replace(/ان$/, 'ين');

/** The days from which suggestions can start, the earliest first. The item `default` stands for `anchorDay`. */
export const anchorItems = ({ anchorDay, now, weekStartsOn, locale }: Inputs) => {
  // Only `default` uses the anchor day, or today if there is none; the others count from `now`.
  const dayOf = ({ key }: AnchorPreset) => resolveAnchorPreset(key, anchorDay ?? now, now);
  const labelOf = ({ key, duration = {} }: AnchorPreset) =>
    key === 'thisWeek' ? 'هذا الأسبوع' : `خلال ${afterPreposition(locale.durationFormatter.format(duration))}`;
  // `thisWeek` resolves to today, so any anchor day in the same week matches it. The others must
  // hit the exact day.
  const leadsToAnchor = (preset: AnchorPreset) =>
    preset.key !== 'default' &&
    anchorDay !== null &&
    (preset.key === 'thisWeek'
      ? isSameWeek(dayOf(preset), anchorDay, { weekStartsOn })
      : isSameDay(dayOf(preset), anchorDay));

  const matched = ANCHOR_PRESETS.find(leadsToAnchor);
  const currentLabel = matched
    ? labelOf(matched)
    : anchorDay
      ? `بدءًا من ${locale.dayMonthFormatter.format(anchorDay)}`
      : 'الأقرب';
  // The sort is stable: without an anchor day, `default` and `thisWeek` both fall on today, and
  // `default` stays first.
  return ANCHOR_PRESETS.filter((preset) => preset !== matched)
    .map((preset) => ({
      value: preset.key,
      label: preset.key === 'default' ? currentLabel : labelOf(preset),
      day: dayOf(preset).getTime(),
    }))
    .sort((one, other) => one.day - other.day);
};
