import { clockTextOf } from '#/components/calendar/clockTexts';
import type { ConcreteTimeProps } from '#/components/calendar/weekView.types';
import { PlainText } from '#/components/plain/PlainText';
import { PlainView } from '#/components/plain/PlainView';
import { useLocale } from '#/library/locale/LocaleProvider';

/** The heights in points from which on a block has room for two lines, and for one. */
const TWO_LINES = 36;
const ONE_LINE = 16;

const TEXT = 'font-num text-primary-800 text-xs';

/** One period of work, with its start at the upper edge and its end at the lower one. */
export function ConcreteTime({ timeSpan: { start, end }, drawnHeight }: ConcreteTimeProps) {
  const { clockFormatter } = useLocale();
  const [from, to] = [clockTextOf(start, clockFormatter), clockTextOf(end, clockFormatter)];
  return (
    <PlainView className="flex-1 items-center justify-between rounded-sm border border-primary-300 bg-primary-100 py-0.5">
      {drawnHeight >= TWO_LINES && (
        <>
          <PlainText className={TEXT}>{from}</PlainText>
          <PlainText className={TEXT}>{to}</PlainText>
        </>
      )}
      {drawnHeight >= ONE_LINE && drawnHeight < TWO_LINES && (
        <PlainText className={TEXT}>{[from, to].join(' – ')}</PlainText>
      )}
    </PlainView>
  );
}
