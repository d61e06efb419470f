import { rangeTextOf } from '#/components/calendar/clockTexts';
import type { DayTimeRange } from '#/components/calendar/dayTime';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useLocale } from '#/library/locale/LocaleProvider';

/** A time that is selected in the calendar, for an item that doesn't exist yet. */
export const NewTime = ({ timeSpan }: { timeSpan: DayTimeRange }) => (
  <PlainView className="flex-1 rounded-sm border border-primary-300 bg-primary-100 px-1.5 py-0.5">
    <PlainText className="font-num text-primary-800 text-xs">
      {rangeTextOf(timeSpan, useLocale().clockFormatter)}
    </PlainText>
  </PlainView>
);
